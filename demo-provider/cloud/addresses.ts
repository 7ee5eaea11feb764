/** The account's private networks and spare public addresses. Those in use stand in their servers' records. */
import type { AdditionalIp, AddressFamily, PrivateNetwork, VpsInfo } from '@/service-definitions/vps.v1'
import { worldState, type World } from '../server/world'
import { startsWithCloud } from './account'

const issued = worldState(() => ({ count: 0 }))

/** A free address of the ranges that are reserved for examples. */
export function newAddress(world: World, family: AddressFamily = 'IP_V4') {
  const number = 10 + issued(world).count++
  return family === 'IP_V6' ? `2001:db8:${number.toString(16)}::/64` : `192.0.2.${number}`
}

export const spareAddresses = worldState((world): AdditionalIp[] =>
  startsWithCloud(world)
    ? ['198.51.100.201', '2001:db8:f00::/64'].map((ip) => ({ ip, vps_id: '', region: 'ru1' }))
    : [],
)

export const newNetwork = (region: string, number: number): PrivateNetwork => ({
  id: crypto.randomUUID(),
  region,
  subnet: `10.${16 + number}.0.0`,
  mask: 20,
})
export const privateNetworks = worldState((world) =>
  startsWithCloud(world) ? [newNetwork('ru1', 0), newNetwork('ru1', 1)] : [],
)
export const findNetwork = (world: World, id: unknown) => privateNetworks(world).find((network) => network.id === id)

const asNumber = (address = '') => address.split('.').reduce((sum, part) => sum * 256 + Number(part), 0)
/** The first two addresses and the last are the network's own. */
export function isHostOf({ subnet, mask = 24 }: PrivateNetwork, address: string) {
  const position = asNumber(address) - asNumber(subnet)
  return /^\d+(\.\d+){3}$/.test(address) && position > 1 && position < 2 ** (32 - mask) - 1
}

/** Requests name a subnet without its prefix length. */
export const isSameAddress = (listed: string, asked: unknown) => listed.split('/')[0] === String(asked).split('/')[0]

export function setAddresses(server: VpsInfo, addresses: string[]) {
  server.additional_ip_address = addresses
  server.ip_address = addresses.find((address) => address.includes('.')) ?? ''
}
