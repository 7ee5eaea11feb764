/** The marketplace's items as the order forms use them. */
import type { BillingPeriod } from '@/cloud/console'
import { isDomainExcludedFromSelection } from '@/domains'
import type {
  InstalledSoftwareInfo,
  SoftwareFieldCommon,
  SoftwareFieldData,
  SoftwareInfo,
  SoftwareLicense,
} from '@/service-definitions/vps.v1'

export enum SoftwareFieldType {
  Password,
  Email,
  Text,
  Domain,
}

export interface SoftwareField {
  type: SoftwareFieldType
  common: SoftwareFieldCommon
  auto_generated?: boolean
  is_editable?: boolean
  allow_tech_domain?: boolean
}

/** An item with one of its primary licences, if it has any. */
export interface SoftwareEntry extends SoftwareInfo {
  license_info?: SoftwareLicense
  fields?: SoftwareField[]
}

/** The price of a licence, or of anything else with a `billing` block. */
export function getConfigurationPrice(item: Pick<SoftwareLicense, 'billing'> | undefined, period: BillingPeriod) {
  const { hourly, daily, monthly } = item?.billing ?? {}
  if (period === 'hour') return hourly?.price_hour ?? 0
  if (period === 'day') return hourly?.price_day ?? daily?.price_day ?? 0
  return hourly?.price_month ?? daily?.price_month ?? monthly?.price_month ?? 0
}

/** One entry for each primary licence, the cheapest first. */
export const flatLicensesToSoftware = (list: SoftwareInfo[]): SoftwareEntry[] =>
  list.flatMap((software) => {
    if (!software.license?.length) return software
    return software.license
      .filter(({ primary }) => primary)
      .sort((a, b) => getConfigurationPrice(a, 'month') - getConfigurationPrice(b, 'month'))
      .map((license_info) => ({ ...software, license_info }))
  })

export function mapField(field: SoftwareFieldData): SoftwareField | undefined {
  const { password_field, email_field, text_field, domain_field } = field
  if (password_field) return { ...password_field, type: SoftwareFieldType.Password }
  if (email_field) return { ...email_field, type: SoftwareFieldType.Email }
  if (text_field) return { ...text_field, type: SoftwareFieldType.Text }
  return domain_field && { ...domain_field, type: SoftwareFieldType.Domain }
}

export const toSoftwareEntries = (list: SoftwareInfo[]): SoftwareEntry[] =>
  flatLicensesToSoftware(list).map((entry) => ({
    ...entry,
    fields: entry.field_data?.flatMap((field) => mapField(field) ?? []),
  }))

export const isOs = (software?: SoftwareInfo) =>
  software?.category?.find(({ is_main }) => is_main)?.sys_name === 'operating_system'

export function getSoftwareFullDisplayName(software?: SoftwareEntry) {
  const addition = software?.license_info?.plan || (isOs(software) && software?.version)
  return [software?.display_name || 'Software', addition].filter(Boolean).join(' ')
}

/** The installed software's name, with the plan of its licence. */
export const installedSoftwareName = (software?: InstalledSoftwareInfo) =>
  getSoftwareFullDisplayName({ ...software, license_info: software?.license?.find(({ primary }) => primary) })

/**
 * Values go out as the fields' rules have judged them: without blanks around them. A technical subdomain in a form is only
 * a proposal: the order gets one that has been reserved for it.
 */
export async function processSoftwareVariables(
  { fields = [] }: SoftwareEntry,
  typed: Record<string, string>,
  { reserveDomain }: { reserveDomain: () => Promise<string> },
) {
  const variables = Object.fromEntries(Object.entries(typed).map(([name, value]) => [name, value.trim()]))
  const technical = fields
    .filter(({ type, allow_tech_domain }) => type === SoftwareFieldType.Domain && allow_tech_domain)
    .map(({ common }) => common.variable)
    .filter((name) => isDomainExcludedFromSelection(variables[name] ?? ''))
  if (!technical.length) return variables
  const domain = await reserveDomain()
  return { ...variables, ...Object.fromEntries(technical.map((name) => [name, domain])) }
}
