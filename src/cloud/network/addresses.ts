import type { NetworkInfo } from '@/service-definitions/vps.v1'

/** Among a server's addresses, whatever has no dot. */
export const isIpv6 = (address: string) => !address.includes('.')

/** Lists show a subnet with its prefix length; requests name it without. */
export const removeCidrSuffix = (address: string) => address.replace(/\/\d+$/, '')

export const filterPrivateNetworksByRegion = (info: NetworkInfo | undefined, regionId: string) =>
  info?.private_network?.filter(({ region }) => region === regionId) ?? []
