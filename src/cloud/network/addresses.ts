import { t } from '@/core/text/i18n'
import type { NetworkInfo, PrivateNetwork } from '@/service-definitions/vps.v1'
import { isIpInSubnet, isIpv4 } from '@/uikit/fields/validators'

/** Among a server's addresses, whatever has no dot. */
export const isIpv6 = (address: string) => !address.includes('.')

/** Lists show a subnet with its prefix length; requests name it without. */
export const removeCidrSuffix = (address: string) => address.replace(/\/\d+$/, '')

export const filterPrivateNetworksByRegion = (info: NetworkInfo | undefined, regionId: string) =>
  info?.private_network?.filter(({ region }) => region === regionId) ?? []

export function validatePrivateIp(address: string, { subnet = '', mask = 16 }: PrivateNetwork) {
  if (!address) return t('Поле обязательно для заполнения')
  const isInside = isIpv4(address) && isIpInSubnet(address, subnet, mask)
  return isInside || t('Необходимо ввести IP в формате {0}', [subnet.replace(/\.0$/, '.1')])
}
