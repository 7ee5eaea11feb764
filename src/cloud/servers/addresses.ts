import { isIpv6, removeCidrSuffix } from '@/cloud/network'
import type { VpsInfo } from '@/service-definitions/vps.v1'

export enum SshAddressType {
  PublicIpv4,
  PrivateIpv4,
  PublicIpv6,
}

export interface SshAddress {
  address: string
  type: SshAddressType
}

/** A server has a whole IPv6 subnet and answers at its first address. Also for a command that ends in the subnet. */
export const toHostAddress = (text: string) => removeCidrSuffix(text).replace(/::$/, '::1')

/** Those that can be reached from anywhere come first. */
export function sshAddressesOf({ additional_ip_address: own = [], private_network = [] }: VpsInfo): SshAddress[] {
  const typed = (type: SshAddressType, addresses: string[]) =>
    addresses.map((address) => ({ address: toHostAddress(address), type }))
  const ipv4 = own.filter((address) => !isIpv6(address))
  const inNetworks = private_network.flatMap(({ ip }) => ip ?? [])
  return [
    ...typed(SshAddressType.PublicIpv4, ipv4),
    ...typed(SshAddressType.PublicIpv6, own.filter(isIpv6)),
    ...typed(SshAddressType.PrivateIpv4, inNetworks),
  ]
}
