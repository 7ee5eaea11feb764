/** Addresses as the servers hold them. */
import type { AdditionalIp, PrivateNetwork, VpsInfo } from '@/service-definitions/vps.v1'
import { worldState, type World } from '../server/world'
import { removeFrom } from './account'
import { isHostOf, isSameAddress, setAddresses, spareAddresses } from './addresses'
import { privateAddressesOf, servers } from './servers'

/**
 * The base figure handed to pricesOf, whose price_day is what each new address that isn't IPv6
 * adds to the balance an order needs.
 */
export const addressPrice = 150

export const addressesOf = ({ id, region, additional_ip_address = [] }: VpsInfo): AdditionalIp[] =>
  additional_ip_address.map((ip) => ({ ip, vps_id: id, region }))
export const publicAddresses = (world: World) => [...servers(world).flatMap(addressesOf), ...spareAddresses(world)]

/** How many addresses count towards the account's limit: all but the first of each server. */
export const addressesInUse = (world: World) =>
  servers(world).flatMap((server) => addressesOf(server).slice(1)).length + spareAddresses(world).length
/**
 * One above the addresses in use when this is worked out, and at least 2: with none in use it is
 * 2, with four it is 5.
 */
export const addressLimit = worldState((world) => Math.max(2, addressesInUse(world) + 1))

export const findSpare = (world: World, address: unknown) =>
  spareAddresses(world).find(({ ip }) => isSameAddress(ip, address))
/**
 * Looks at public addresses alone; a spare or unknown one gives undefined.
 */
export const holderOf = (world: World, address: unknown) =>
  servers(world).find((server) => server.additional_ip_address?.some((ip) => isSameAddress(ip, address)))

/**
 * The address leaves the spares before the server holds it. Were it in both places,
 * publicAddresses would list it twice.
 */
export function giveAddress(world: World, server: VpsInfo, ip: string) {
  removeFrom(spareAddresses(world), findSpare(world, ip))
  setAddresses(server, [...(server.additional_ip_address ?? []), ip])
}

/** Gives the address as it was listed. */
export function takeAddress(server: VpsInfo, address: string) {
  // The server must hold the address. It isn't put among the spares here, so a caller that wants
  // to keep it has to do that.
  const all = server.additional_ip_address ?? []
  const taken = all.find((ip) => isSameAddress(ip, address))!
  setAddresses(
    server,
    all.filter((ip) => ip !== taken),
  )
  return taken
}

/** Licensed software keeps all its addresses; what is still being installed, the main one. */
export function refuseAddressRemoval({ software, ip_address }: VpsInfo, address: string) {
  // The licence is checked first, so it also protects addresses other than the main one.
  if (software?.license?.length) return 'IP_ADDRESS_HAS_ACTIVE_LICENSE'
  if (address !== ip_address) return undefined
  return ['PENDING', 'INSTALLING'].includes(software?.status ?? '') ? 'IP_ADDRESS_HAS_PENDING_SOFTWARE' : undefined
}

/**
 * Compares with the private addresses of all servers, whichever network they are in.
 */
const isReserved = (world: World, address: string) => servers(world).flatMap(privateAddressesOf).includes(address)

export function refusePrivateAddress(world: World, network: PrivateNetwork, address: string) {
  if (!isHostOf(network, address)) return 'ADDRESS_UNAVAILABLE'
  return isReserved(world, address) ? 'ADDRESS_ALREADY_RESERVED' : undefined
}

export function freePrivateAddress(world: World, { subnet = '' }: PrivateNetwork) {
  const candidates = Array.from({ length: 253 }, (_, index) => subnet.replace(/\d+$/, String(index + 2)))
  return candidates.find((address) => !isReserved(world, address))
}
