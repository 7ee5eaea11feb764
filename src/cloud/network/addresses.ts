import type { BillingPeriod } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { NetworkInfo, PrivateNetwork } from '@/service-definitions/vps.v1'
import type { NetworkPricing } from '@/service-definitions/vpsProtected.v1'
import { isIpInSubnet, isIpv4 } from '@/uikit/fields/validators'
import { priceIn, type Price } from '@/uikit/text/prices'

/** Among a server's addresses, whatever has no dot. */
export const isIpv6 = (address: string) => !address.includes('.')

/** Lists show a subnet with its prefix length; requests name it without. */
export const removeCidrSuffix = (address: string) => address.replace(/\/\d+$/, '')

/** What a public IPv4 costs there. A region that sells none has no entry. */
export function ipv4Prices(pricing: NetworkPricing | undefined, regionId = ''): Record<BillingPeriod, Price> {
  const region = pricing?.pricing?.[regionId]
  return {
    hour: priceIn(region, 'price_ipv4_per_hour'),
    day: priceIn(region, 'price_ipv4_per_day'),
    month: priceIn(region, 'price_ipv4_per_month'),
  }
}

export const filterPrivateNetworksByRegion = (info: NetworkInfo | undefined, regionId: string) =>
  info?.private_network?.filter(({ region }) => region === regionId) ?? []

export function validatePrivateIp(address: string, { subnet = '', mask = 16 }: PrivateNetwork) {
  if (!address) return t('Поле обязательно для заполнения')
  const isInside = isIpv4(address) && isIpInSubnet(address, subnet, mask)
  return isInside || t('Необходимо ввести IP в формате {0}', [subnet.replace(/\.0$/, '.1')])
}
