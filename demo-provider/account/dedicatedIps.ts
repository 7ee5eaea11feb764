/** The hosting account's dedicated addresses. */
import { worldState } from '../server/world'
import { customer, customerFacts } from './customer'
import { hosting } from './hosting'

export interface DedicatedIp {
  address: string
  domainIds: number[]
  siteIds: number[]
  isRenewed: boolean
}

/** Addresses that the provider can still give out. */
const pool = Array.from({ length: 6 }, (_, index) => `198.51.100.${90 + index}`)

export const dedicatedIps = worldState((world) => {
  const count = customer(world).usage.dedicatedIps
  const list = pool.slice(0, count).map(newIp)
  const shop = hosting(world).domains.filter(({ fqdn }) => fqdn.endsWith(`shop-${world.login}.example`))
  if (list[0]) list[0].domainIds = shop.map(({ id }) => id)
  return { list, unused: pool.slice(count), free: count ? 1 : 0, globalOutgoing: '' }
})

export function newIp(address: string): DedicatedIp {
  return { address, domainIds: [], siteIds: [], isRenewed: true }
}

/** A domain answers at one address, and a site sends from one: they leave the others. */
export function bind(list: DedicatedIp[], ip: DedicatedIp, kind: 'domainIds' | 'siteIds', wanted: string[] = []) {
  const ids = wanted.map(Number)
  for (const other of list) other[kind] = other[kind].filter((id) => !ids.includes(id))
  ip[kind] = ids
}

customerFacts((world) => ({ usage: { dedicatedIps: dedicatedIps(world).list.length } }))
