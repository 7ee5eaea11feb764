/** The account's domains as the older panel lists them: the names that the hosting knows, with what the registrar knows. */
import { toUnicode } from '@/core/text/domainNames'
import type { DomainRecord, LegacyDomainsClient } from '@/service-definitions/domains.legacy'
import { day } from '../../server/dates'
import type { Handlers } from '../../server/implement'
import type { Job } from '../../server/jobs'
import { nextId, worldState, type World } from '../../server/world'
import { customer } from '../customer'
import { applicationDomain, hasPortfolio, hosting, type HostedDomain } from '../hosting'
import { cloudPortfolio, ourNameServers, portfolio, registeredElsewhere, type Registration } from './portfolio'
import { hasTrait, toKey } from './registry'
import { addZoneOf } from './zones'

/** One topic's share of the answers of the older panel's domains section. */
export type DomainHandlers = Partial<Handlers<typeof LegacyDomainsClient.endpoints>>

/** A list in a form: absent when empty. */
export const listOf = (value: string | string[] | undefined) => (value === undefined ? [] : [value].flat())
/** Refusals of the older panel carry a number. */
export const refusal = (error_code: number) => ({ error_code }) as never

export const findByName = (world: World, name: string | undefined) => {
  const key = toKey(name)
  return hosting(world).domains.find(({ fqdn }) => fqdn === key)
}
/** All names of the account below the domain, of any depth. */
export const subdomainsOf = (world: World, { fqdn }: HostedDomain) =>
  hosting(world).domains.filter((other) => other.fqdn.endsWith(`.${fqdn}`))

const isTechnical = (world: World, fqdn: string) =>
  fqdn.endsWith(`.${applicationDomain}`) || fqdn === customer(world).accountHost

const registrations = worldState((world) => {
  const seeded = hasPortfolio(world) ? Object.entries(portfolio(world.login)) : []
  if (world.kind === 'cloud') seeded.push(...Object.entries(cloudPortfolio(world.login)))
  return new Map(seeded.map(([name, registration]) => [toKey(name), registration]))
})

function firstRegistration(world: World, fqdn: string): Registration {
  if (isTechnical(world, fqdn))
    return { is_zorun: true, registered: true, is_verified: true, ns: ourNameServers(), our_ns: true, dozuz: 0 }
  return hasTrait(fqdn, 'free') ? { registered: false, is_verified: true, ns: [] } : registeredElsewhere()
}

/** What registry and registrar know of a domain of the account; handlers write to it. */
export function registrationOf(world: World, { fqdn }: HostedDomain) {
  const all = registrations(world)
  if (!all.has(fqdn)) all.set(fqdn, firstRegistration(world, fqdn))
  return all.get(fqdn)!
}
export const setRegistration = (world: World, fqdn: string, registration: Registration) =>
  void registrations(world).set(fqdn, registration)

/** Paid for, and no domain yet. */
export interface PendingRegistration {
  id: number
  fqdn: string
  /** The sum that a cancellation gives back. */
  paid: number
  job?: Job
  /** The token of the confirmation through the state's portal that it waits for. */
  token?: string
}
export const pendingRegistrations = worldState<PendingRegistration[]>((world) =>
  hasPortfolio(world) ? [{ id: nextId(), fqdn: `pending-${world.login}.ru`, paid: 199 }] : [],
)

/** Each domain with the names of the account that lie below it. */
export function domainTree(world: World) {
  const all = hosting(world).domains
  const byName = new Map(all.map((domain) => [domain.fqdn, domain]))
  const topOf = ({ fqdn }: HostedDomain) =>
    fqdn
      .split('.')
      .map((_, index, labels) => byName.get(labels.slice(index).join('.')))
      .findLast(Boolean)!
  const tree = new Map(all.filter((domain) => topOf(domain) === domain).map((domain) => [domain, [] as HostedDomain[]]))
  for (const domain of all) if (!tree.has(domain)) tree.get(topOf(domain))!.push(domain)
  return tree
}

/** Unlike the other services, the older panel lists names in Unicode. */
export const domainRecords = (world: World): DomainRecord[] => [
  ...[...domainTree(world)].map(([domain, below]) => ({
    ...registrationOf(world, domain),
    id: domain.id,
    fqdn: toUnicode(domain.fqdn),
    tld_id: addZoneOf(domain.fqdn)?.id,
    ssl_status: domain.ssl,
    subdomains: below.map(({ id, fqdn, ssl }) => ({
      id,
      fqdn: toUnicode(fqdn.slice(0, -domain.fqdn.length - 1)),
      ssl_status: ssl,
    })),
  })),
  ...pendingRegistrations(world).map(({ id, fqdn, token }) => ({
    id: null,
    fqdn: toUnicode(fqdn),
    tld_id: addZoneOf(fqdn)?.id,
    is_verified: true,
    date_register: day(),
    register_order_id: id,
    access_token: token,
    register_order_stage: token ? ('ESIA' as const) : ('NEW' as const),
    register_order_status: 'PENDING',
  })),
]
