import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { SoftwareLicenseServiceHttpClient, type SoftwareLicense } from '@/service-definitions/vps.v1'
import type { Cost } from '@/uikit/text/prices'
import { getConfigurationPrice } from './software'

/** As it is sold now. One that is gone must not pass for a free one. */
export function readLicence(license_id: number) {
  const service = createServiceClient(SoftwareLicenseServiceHttpClient)
  const request = service.getLicenseInfo({ license_id }, freshReadOptions())
  return accept(request, 'license', {}, t('Указанная лицензия не найдена'))
}

export const licenceName = ({ display_name, plan }: SoftwareLicense) => [display_name, plan].filter(Boolean).join(' ')

export const paidLicences = (held: SoftwareLicense[] = []) =>
  held.filter((licence) => getConfigurationPrice(licence, 'month') > 0)

/** Of a server's licences, that of the software itself. */
export const ownLicence = (held: SoftwareLicense[]) => held.find(({ primary }) => primary) ?? held.at(0)

/** What is paid by the month is charged at once. */
export function licenceCost(licence?: SoftwareLicense): Cost {
  const month = getConfigurationPrice(licence, 'month')
  return getConfigurationPrice(licence, 'day') || !month
    ? { day: getConfigurationPrice(licence, 'day') }
    : { now: month }
}
