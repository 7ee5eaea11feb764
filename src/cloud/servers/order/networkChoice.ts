/** A new server's addresses: what can be chosen, and what the order says of it. */
import { isIpv6 } from '@/cloud/network'
import type { NetworkInterface, SoftwareInfo } from '@/service-definitions/vps.v1'
import type { Draft } from './draft'

export const ExternalIpOption = {
  NewIpv4: 'new-ipv4',
  NewIpv6: 'new-ipv6',
  NewIpv4AndNewIpv6: 'new-ipv4-and-ipv6',
  OnlyPrivate: 'only-private',
}
const { NewIpv4, NewIpv6, NewIpv4AndNewIpv6, OnlyPrivate } = ExternalIpOption

const isOwnAddress = (option: string) => !!option && !Object.values(ExternalIpOption).includes(option)
export const ordersIpv4 = (option: string) => option === NewIpv4 || option === NewIpv4AndNewIpv6

export function publicInterfaces(option: string): NetworkInterface[] {
  if (isOwnAddress(option)) return [{ public: { existing: { address: option } } }]
  const interfaces: NetworkInterface[] = ordersIpv4(option) ? [{ public: { allocate_new: {} } }] : []
  if (option === NewIpv6 || option === NewIpv4AndNewIpv6)
    interfaces.push({ public: { allocate_new: { address_family: 'IP_V6' } } })
  return interfaces
}

export const privateInterfaces = ({ privateNetwork, privateIp }: Draft): NetworkInterface[] =>
  privateNetwork && privateIp ? [{ private: { network_id: privateNetwork.id, specific: { address: privateIp } } }] : []

/** The kind of public address that the software needs and the option doesn't give. */
export function missingAddress(software: SoftwareInfo | undefined, option: string) {
  if (!software?.requires_public_ip) return undefined
  if (option === OnlyPrivate) return 'IP'
  const isIpv6Only = option === NewIpv6 || (isOwnAddress(option) && isIpv6(option))
  return isIpv6Only && !software.allowed_ipv6_only ? 'IPv4' : undefined
}
