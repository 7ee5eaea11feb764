import { periodWord } from '@/cloud/console'
import { linkAttributes, parseAddress } from '@/core/links/addresses'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import type { InstalledSoftwareInfo, SoftwareFieldValue, SoftwareLicense } from '@/service-definitions/vps.v1'
import { formatMoney } from '@/uikit/text/formatters'
import { getConfigurationPrice, type SoftwareEntry } from '../marketplace/software'

/** Without query and fragment, the host in its own letters. Credentials stay: the customer signs in with them. */
export function readableAddress(address: string) {
  const url = parseAddress(address)
  if (!url) return ''
  const credentials = (url.username && `${url.username}:`) + (url.password && `${url.password}@`)
  return `${url.protocol}//${credentials}${toShownName(url.hostname)}${url.port && `:${url.port}`}${url.pathname}`
}

/** Attributes of a link to the software, which takes the page's query along. Nothing for what is no web address. */
export function softwareLink(address: string | undefined, query: string) {
  const url = parseAddress(address ?? '')
  if (!url) return undefined
  for (const [name, value] of new URLSearchParams(query)) url.searchParams.append(name, value)
  return linkAttributes(url.href)
}

export function displayValue({ variable, value = '' }: SoftwareFieldValue): string {
  if (variable !== 'zorun_wp_plugin_list') return value
  try {
    return JSON.parse(value.replaceAll("'", '"')).join(', ')
  } catch {
    return ''
  }
}

/** The licences that the installed one can be exchanged for. */
export const otherPlans = (onSale: SoftwareEntry[], installed?: InstalledSoftwareInfo) =>
  onSale.flatMap(({ slug, license_info }) => {
    const isOther = slug === installed?.slug && !installed?.license?.some(({ id }) => id === license_info?.id)
    return isOther && license_info ? license_info : []
  })

/** Of all the licences together. One that is sold only by the month has no daily price, but is not free. */
export function licensesPrice(licenses: SoftwareLicense[]) {
  const monthlyOnly = licenses.filter((license) => !getConfigurationPrice(license, 'day'))
  const parts = (
    [
      ['day', licenses],
      ['month', monthlyOnly],
    ] as const
  ).flatMap(([period, priced]) => {
    const sum = priced.reduce((total, license) => total + getConfigurationPrice(license, period), 0)
    return sum > 0 ? `${formatMoney(sum, 'RUB', { trailingZero: false })} ${periodWord(period)}` : []
  })
  return parts.join(' + ') || t('Бесплатно')
}
