import type { Balancer } from '@/service-definitions/lb.v1'
import type { AdditionalIp, VpsInfo } from '@/service-definitions/vps.v1'
import type { NetworkPricing } from '@/service-definitions/vpsProtected.v1'
import type { Price } from '@/uikit/text/prices'
import { ipv4Prices, isIpv6 } from '../addresses'

export interface AddressLine {
  ip: string
  private: boolean
  region: string
  /** A month. */
  cost: Price
}
/** With neither a server nor a balancer it holds the free addresses. */
export interface AddressRow {
  id: string
  ip: AddressLine[]
  vps?: VpsInfo
  balancer?: Balancer
}
export type IpActionType = 'unlink-ip' | 'remove-ip' | 'remove-last-ip' | 'remove-private-ip'
export interface IpActionRequest {
  type: IpActionType
  ip: AddressLine
  vps?: VpsInfo
}

/** The prices may come after the rows. */
export function addressRows(prices: () => NetworkPricing | undefined) {
  const line = (ip: string, region = '', isPrivate = false): AddressLine => ({
    ip,
    region,
    private: isPrivate,
    get cost() {
      return isPrivate || isIpv6(ip) ? 0 : ipv4Prices(prices(), region).month
    },
  })
  return {
    ofServer: (vps: VpsInfo): AddressRow => ({
      id: vps.id,
      vps,
      ip: [
        ...(vps.additional_ip_address ?? []).map((ip) => line(ip, vps.region)),
        ...(vps.private_network ?? []).flatMap(({ ip }) => ip ?? []).map((ip) => line(ip, vps.region, true)),
      ],
    }),
    ofBalancer: (balancer: Balancer): AddressRow => ({
      id: balancer.id,
      balancer,
      ip: (balancer.ip_address ?? []).map(({ address, type }) =>
        line(address, balancer.region, type === 'IPV4_PRIVATE'),
      ),
    }),
    ofFree: (free: AdditionalIp[]): AddressRow => ({ id: 'free', ip: free.map(({ ip, region }) => line(ip, region)) }),
  }
}

export function removalOf(line: AddressLine, vps?: VpsInfo): IpActionType {
  if (line.private) return 'remove-private-ip'
  return vps?.additional_ip_address?.length === 1 ? 'remove-last-ip' : 'remove-ip'
}
