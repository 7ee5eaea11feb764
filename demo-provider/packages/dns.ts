/*
 * Lets an account read and edit the DNS records of its domains and choose their name servers.
 * Records live in one map for the whole account, from a node's full name to its entries. Reading
 * methods go through zoneOf, which cuts one domain out of that map, while adding, updating and
 * resetting go through store, which checks a node's whole set of entries before replacing it. Name
 * servers are kept apart, in the domain's registration, and both ways of changing them end in
 * delegate.
 */
import { toUnicode } from '@/core/text/domainNames'
import {
  DnsZoneErrorCode,
  LegacyDnsClient,
  NameServerError,
  type DnsRecord,
  type DnsRecordData,
  type DnsZoneError,
} from '@/service-definitions/dns.legacy'
import type { NameServer } from '@/service-definitions/domains.legacy'
import {
  clash,
  defaultEntries,
  dnsNodes,
  isTopName,
  nodeErrors,
  toEntry,
  type Entry,
} from '../account/domains/dnsZones'
import { ourNameServers, providerNameServers } from '../account/domains/portfolio'
import { findByName, registrationOf } from '../account/domains/records'
import { hasTrait, toKey } from '../account/domains/registry'
import { announce, type HostedDomain } from '../account/hosting'
import { day } from '../server/dates'
import { implement } from '../server/implement'
import type { World } from '../server/world'

const refuse = (...errors: DnsZoneError[]) => ({ success: false, data: { errors } })
const noZone = () => refuse({ code: DnsZoneErrorCode.WRONG_ORIGIN, errorText: 'Зона не найдена' })
const notFound = { code: 'NOT_FOUND_ERROR' }

const fullName = (origin: string, name: string) => (name === '@' ? toKey(origin) : toKey(`${name}.${origin}`))
/**
 * Stored entries have no name, as the map's key holds it, so it is added on the way out.
 */
const named = (NAME: string, entries: Entry[]): DnsRecord[] => entries.map((entry) => ({ ...entry, NAME }))

/** The nodes at and below a name of the account. */
function zoneOf(world: World, fqdn: string) {
  const origin = findByName(world, fqdn)?.fqdn
  if (!origin) return undefined
  return [...dnsNodes(world)]
    .filter(([name]) => `.${name}`.endsWith(`.${origin}`))
    .map(([name, entries]) => ({ name: name.slice(0, -origin.length - 1) || '@', origin, entries }))
}

function store(world: World, origin: string, name: string, entries: Entry[]) {
  if (!findByName(world, origin)) return noZone()
  const fqdn = fullName(origin, name)
  // Checked before anything is written, so a refused set leaves the node as it was.
  const errors = nodeErrors(name, entries, isTopName(world, fqdn))
  if (errors.length) return refuse(...errors)
  // TTL isn't part of the key, so records equal in type and data are one record. A Map keeps the
  // last value for a key: of two such records with TTL 300 and 600, the one with 600 stays.
  const distinct = [...new Map(entries.map((entry) => [JSON.stringify([entry.TYPE, entry.RDATA]), entry])).values()]
  dnsNodes(world).set(fqdn, distinct)
  return { success: true, data: { nodeName: name, records: named(name, distinct) } }
}

function serversOf(world: World, domain: HostedDomain) {
  const { ns = [], our_ns = false, dozuz = 0 } = registrationOf(world, domain)
  return { ns, isOur: our_ns, dozuz }
}

function delegate(world: World, fqdn: string, ns: NameServer[]) {
  const domain = findByName(world, fqdn)
  const registration = domain && registrationOf(world, domain)
  if (!domain || !registration?.is_our) return noZone()
  // A registration that ends today can still be changed.
  if (registration.date_expire! < day()) return refuse({ code: NameServerError.RenewalNeeded })
  // A name server inside the domain it serves, such as ns1.example.ru for example.ru, can't be
  // found without an address given along with it.
  const lacksAddress = ({ name, ip }: NameServer) => !ip && toKey(name).endsWith(`.${domain.fqdn}`)
  if (ns.length < 2 || ns.length > 13 || ns.some((server) => hasTrait(server.name, 'broken') || lacksAddress(server)))
    return refuse({ code: NameServerError.Unusable })
  // One foreign server among them is enough to make our_ns false.
  Object.assign(registration, { ns, our_ns: ns.every(({ name }) => providerNameServers.includes(name)) })
  announce(world)
  return { success: true, data: serversOf(world, domain) }
}

export default implement(LegacyDnsClient, {
  getDomainNodesList: ({ fqdn }, world) =>
    zoneOf(world, fqdn)?.map(({ name, origin }) => ({
      name: toUnicode(name),
      origin: toUnicode(origin),
      isRoot: name === '@',
    })) ?? notFound,
  getAllRecords: ({ fqdn }, world) =>
    zoneOf(world, fqdn)?.flatMap(({ name, entries }) => named(name, entries)) ?? notFound,
  getPlainZone({ fqdn }, world) {
    const records = zoneOf(world, fqdn)?.flatMap(({ name, entries }) => named(name, entries))
    if (!records) return noZone()
    const lines = records.map(({ NAME, TTL, TYPE, RDATA }) => {
      // Text is quoted because it may contain spaces; the other types list their fields in the
      // order the object holds them.
      const data = TYPE === 'TXT' ? `"${RDATA.TXTDATA}"` : Object.values(RDATA).join(' ')
      return `${NAME.padEnd(12)} ${TTL} IN ${TYPE.padEnd(5)} ${data}`
    })
    return { data: [`$ORIGIN ${toKey(fqdn)}.`, ...lines].join('\n') }
  },

  addRecord({ origin, nodeName, recordType, recordData, replaceConflict }, world) {
    const added = toEntry(recordType, recordData as DnsRecordData)
    const present = dnsNodes(world).get(fullName(origin, nodeName)) ?? []
    // The flag arrives as a string. Without it, or at the domain itself, clashing records stay in
    // the set, and store judges old and new together.
    const replaces = replaceConflict === 'true' && nodeName !== '@'
    return store(world, origin, nodeName, [...present.filter((other) => !(replaces && clash(added, other))), added])
  },
  updateZone({ fqdn, records: form = [] }, world) {
    const records = form as unknown as DnsRecord[]
    const name = records[0]?.NAME
    // A form describes one node and replaces all its entries, so mixed names are refused, and so
    // is an empty form, which has no name at all.
    if (!name || records.some(({ NAME }) => NAME !== name)) return refuse({ code: DnsZoneErrorCode.WRONG_NODE_NAME })
    const entries = records.map(({ TYPE, RDATA, TTL }) => toEntry(TYPE, RDATA, TTL))
    return store(world, fqdn, name, entries)
  },
  discardNode: ({ fqdn, node }, world) => store(world, fqdn, node, defaultEntries(world, fullName(fqdn, node))),
  // The domain's own node can't be deleted. Map.delete gives false for a missing node, which gets
  // the same refusal.
  deleteNode: ({ fqdn, node }, world) =>
    node !== '@' && dnsNodes(world).delete(fullName(fqdn, node))
      ? { success: true }
      : refuse({ code: DnsZoneErrorCode.WRONG_NODE_NAME, errorText: 'Подзона не найдена' }),

  getDnsServers: ({ fqdn }, world, call) => serversOf(world, findByName(world, fqdn) ?? call.fail(404)),
  updateDomainNS: ({ fqdn, ns = [] }, world) => delegate(world, fqdn, ns as unknown as NameServer[]),
  delegateToZorun: ({ fqdn }, world) => delegate(world, fqdn, ourNameServers()),
})
