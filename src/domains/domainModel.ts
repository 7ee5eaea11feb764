import { dayMs } from '@/core/constants'
import { providerDay } from '@/core/text/dates'
import {
  DomainRenewAvailability,
  SslStatus,
  type DomainRecord,
  type SubdomainRecord,
} from '@/service-definitions/domains.legacy'
import { toDomainKey, toShownName } from './domainRules'

export enum DomainExpireStatus {
  Default,
  CanRenew,
  Expired,
}

export interface Subdomain {
  id: number
  /** The labels below the domain, in ASCII: "www". */
  fqdn: string
  /** With the domain, in ASCII. */
  fullFqdn: string
  /** With the domain, as it is shown. */
  name: string
  ssl_status: SslStatus
}

export interface Domain extends DomainRecord {
  /** Null while a registration has not produced the domain. */
  id: number | null
  /** In ASCII: to compare and to send. */
  fqdn: string
  /** As it is shown. */
  name: string
  subdomains: Subdomain[]
  ssl_status: SslStatus
  is_verified: boolean
  expire_status: DomainExpireStatus
  /** The open order that hands the domain to another account. */
  move_order_id?: number
  /** Its receiver's login. */
  move_order_to?: string
}

/** For a screen that needs a domain before one is chosen. */
export const EMPTY_DOMAIN: Readonly<Domain> = {
  id: null,
  fqdn: '',
  name: '',
  subdomains: [],
  ssl_status: SslStatus.None,
  is_verified: true,
  expire_status: DomainExpireStatus.Default,
}

const calendarDay = (date?: string) => Date.parse(providerDay(date ?? null)) / dayMs

/** By the provider's calendar: 0 on the last day, below 0 after it, NaN without a date. */
export const daysUntilExpiry = ({ date_expire }: Pick<DomainRecord, 'date_expire'>) =>
  calendarDay(date_expire) - Date.parse(providerDay()) / dayMs

/** So long before the end the customer is told that support must renew a restricted domain. */
const restrictedNoticeDays = 60

export function getExpireStatus(record: Pick<DomainRecord, 'date_expire' | 'renew_availability'>) {
  const days = daysUntilExpiry(record)
  const status = record.renew_availability?.status
  if (days < 0) return DomainExpireStatus.Expired
  const isDue =
    status === DomainRenewAvailability.Available ||
    (status === DomainRenewAvailability.Prohibited && days <= restrictedNoticeDays)
  return isDue ? DomainExpireStatus.CanRenew : DomainExpireStatus.Default
}

function toSubdomain({ id, fqdn, ssl_status }: SubdomainRecord, domain: string): Subdomain {
  const label = toDomainKey(fqdn ?? '')
  const fullFqdn = `${label}.${domain}`
  return { id, fqdn: label, fullFqdn, name: toShownName(fullFqdn), ssl_status: ssl_status ?? SslStatus.None }
}

export function toDomain(record: DomainRecord): Domain {
  const fqdn = toDomainKey(record.fqdn ?? '')
  return {
    ...record,
    id: record.id ?? null,
    fqdn,
    name: toShownName(fqdn),
    subdomains: (record.subdomains ?? []).map((subdomain) => toSubdomain(subdomain, fqdn)),
    ssl_status: record.ssl_status ?? SslStatus.None,
    is_verified: record.is_verified ?? true,
    expire_status: getExpireStatus(record),
  }
}

const orderOf = (domain: Domain) => {
  const { register_order_id, register_order_stage, register_order_status, order_comment, access_token } = domain
  return { register_order_id, register_order_stage, register_order_status, order_comment, access_token }
}

/**
 * A name of the account that is registered anew is listed twice: as it was, perhaps annulled, and as an order. These are one
 * domain, whose newest order tells its state.
 */
export function joinOrders(listed: Domain[]) {
  const joined = new Map<string, Domain>()
  for (const domain of listed) {
    const known = joined.get(domain.fqdn) ?? domain
    const isNewer = Number(domain.register_order_id ?? 0) >= Number(known.register_order_id ?? 0)
    joined.set(domain.fqdn, { ...(known.id ? known : domain), ...orderOf(isNewer ? domain : known) })
  }
  return [...joined.values()]
}

/** The list with one of its domains changed. */
export const withFacts = (domains: Domain[], fqdn: string, facts: Partial<Domain>) =>
  domains.map((known) => (known.fqdn === fqdn ? { ...known, ...facts } : known))

const asDomain = ({ id, fullFqdn, name, ssl_status }: Subdomain): Domain => ({
  ...EMPTY_DOMAIN,
  id,
  fqdn: fullFqdn,
  name,
  ssl_status,
})

interface Found {
  /** A subdomain comes as a domain of its own. */
  domain: Domain
  main: Domain
}

/** Every domain and subdomain by its name and by its id. Domains win over subdomains, earlier ones over later ones. */
export function indexDomains(domains: Domain[]) {
  const all: Found[] = [
    ...domains.map((domain) => ({ domain, main: domain })),
    ...domains.flatMap((main) => main.subdomains.map((subdomain) => ({ domain: asDomain(subdomain), main }))),
  ].reverse()
  return {
    byFqdn: new Map(all.map((found) => [found.domain.fqdn, found])),
    byId: new Map(all.filter(({ domain }) => domain.id !== null).map((found) => [String(found.domain.id), found])),
  }
}
