/** The records of the account's names, and the rules that a name server keeps. */
import { isIPv4, isIPv6 } from 'node:net'
import {
  DnsZoneErrorCode as Code,
  type DnsRecord,
  type DnsRecordData,
  type DnsRecordType,
  type DnsZoneError,
} from '@/service-definitions/dns.legacy'
import { worldState, type World } from '../../server/world'
import { customer } from '../customer'
import { hosting } from '../hosting'
import { ourNameServers } from './portfolio'
import { toKey } from './registry'

/** A record without its name, which depends on the zone that it is seen from. */
export type Entry = Omit<DnsRecord, 'NAME'>
const entry = (TYPE: DnsRecordType, RDATA: DnsRecordData): Entry => ({ TYPE, TTL: 600, RDATA })

const hostFields = ['CNAME', 'EXCHANGE', 'NSDNAME', 'TARGET', 'MNAME', 'RNAME']
const shortFields = ['PREFERENCE', 'PRIORITY', 'WEIGHT', 'PORT']

/** Turns a form's record into a stored one: numbers are numbers, and host names end in a dot. */
export function toEntry(type: string, data: DnsRecordData = {}, ttl: unknown = 300): Entry {
  const fields = Object.entries(data).map(([field, value]) => {
    if (hostFields.includes(field)) return [field, String(value).toLowerCase().replace(/\.?$/, '.')]
    return [field, field !== 'TXTDATA' && /^\d+$/.test(String(value)) ? Number(value) : value]
  })
  return { TYPE: type as DnsRecordType, TTL: Number(ttl), RDATA: Object.fromEntries(fields) }
}

/** Whether the name lies below no other one of the account: then it is the apex of a zone. */
export const isTopName = (world: World, fqdn: string) =>
  !hosting(world).domains.some((domain) => fqdn.endsWith(`.${domain.fqdn}`))

export function defaultEntries(world: World, fqdn: string): Entry[] {
  const soa = { MNAME: 'ns1.zorun.example.', RNAME: 'hostmaster.zorun.example.', SERIAL: 2026010101 }
  const authority = [
    entry('SOA', { ...soa, REFRESH: 300, RETRY: 600, EXPIRE: 86_400, MINIMUM: 300 }),
    ...ourNameServers().map(({ name }) => entry('NS', { NSDNAME: `${name}.` })),
  ]
  return [
    ...(isTopName(world, fqdn) ? authority : []),
    entry('A', { ADDRESS: customer(world).userIp }),
    entry('MX', { PREFERENCE: 10, EXCHANGE: 'mx1.zorun.example.' }),
    entry('MX', { PREFERENCE: 20, EXCHANGE: 'mx2.zorun.example.' }),
    entry('TXT', { TXTDATA: 'v=spf1 include:zorun.example ~all' }),
  ]
}

/** The mail of one domain goes to another provider. */
function firstEntries(world: World, fqdn: string) {
  const entries = defaultEntries(world, fqdn)
  if (fqdn !== `global-${world.login}.com`) return entries
  const outside = entry('MX', { PREFERENCE: 10, EXCHANGE: 'mx.other-host.example.' })
  return [...entries.filter(({ TYPE }) => TYPE !== 'MX'), outside]
}

/** Subzones that are no domains of the hosting: one of every kind in the shop's zone, and the blog's is too long to show. */
function extraNodes({ login }: World, fqdn: string): Record<string, Entry[]> {
  const address = (host: number) => entry('A', { ADDRESS: `203.0.113.${host % 250}` })
  if (fqdn === `blog-${login}.example`)
    return Object.fromEntries(
      Array.from({ length: 500 }, (_, index) => [
        `author${index + 1}`,
        [address(index), entry('TXT', { TXTDATA: `author=${index + 1}` })],
      ]),
    )
  if (fqdn !== `shop-${login}.example`) return {}
  return {
    cdn: [entry('CNAME', { CNAME: 'edge.cdn.example.' })],
    office: ['ns1', 'ns2'].map((host) => entry('NS', { NSDNAME: `${host}.other-host.example.` })),
    склад: [address(7)],
    'autumn-sale-of-garden-furniture-and-tools-for-wholesale-2026': [address(8)],
    voice: [
      entry('SRV', { PRIORITY: 10, WEIGHT: 5, PORT: 5060, TARGET: 'sip.example.', SERVICE: '_sip', PROTO: '_udp' }),
      entry('NAPTR', { ORDER: 1, PREFERENCE: 1, FLAGS: 'S', SERVICES: 'SIP+D2U', REGEXP: '', REPLACEMENT: '.' }),
    ],
  }
}

const state = worldState(() => ({ nodes: new Map<string, Entry[]>(), seeded: new Map<number, string>() }))

/** By full name. A name gets its default records when it comes to the account, and loses them when it goes. */
export function dnsNodes(world: World) {
  const { nodes, seeded } = state(world)
  const { domains } = hosting(world)
  const ids = new Set(domains.map(({ id }) => id))
  for (const [id, fqdn] of seeded) {
    if (ids.has(id)) continue
    seeded.delete(id)
    for (const name of nodes.keys()) if (`.${name}`.endsWith(`.${fqdn}`)) nodes.delete(name)
  }
  for (const { id, fqdn } of domains) {
    if (seeded.has(id)) continue
    seeded.set(id, fqdn)
    if (!nodes.has(fqdn)) nodes.set(fqdn, firstEntries(world, fqdn))
    for (const [name, entries] of Object.entries(extraNodes(world, fqdn))) nodes.set(toKey(`${name}.${fqdn}`), entries)
  }
  return nodes
}

function fieldFault(type: DnsRecordType, field: string, value: string) {
  if (field === 'ADDRESS' && type === 'AAAA') return !isIPv6(value) && Code.WRONG_IP_V6
  if (field === 'ADDRESS') return (!isIPv4(value) || value === '0.0.0.0') && Code.WRONG_IP_V4
  if (hostFields.includes(field)) return !/^([\w-]{1,63}\.){2,}$/.test(value) && Code.WRONG_DOMAIN_NAME
  if (shortFields.includes(field)) return !(/^\d+$/.test(value) && Number(value) < 65_536) && Code.WRONG_INT16
  if (field !== 'TXTDATA') return false
  if (!value.trim()) return Code.EMPTY_TXT
  if (/[^ -~]/.test(value)) return Code.CONTAINS_CONTROL_SYMBOLS
  return value.replaceAll('\\"', '').split('"').length % 2 === 0 && Code.INCORRECT_ESCAPING
}

/** Whether two records can't stand in one subzone. */
export const clash = (one: Entry, other: Entry) =>
  [one.TYPE, other.TYPE].includes('CNAME') || (one.TYPE === 'NS') !== (other.TYPE === 'NS')

export function nodeErrors(name: string, entries: Entry[], isTop: boolean): DnsZoneError[] {
  const count = (type: DnsRecordType) => entries.filter(({ TYPE }) => TYPE === type).length
  const whole = (code: number, errorText: string) => [{ code, errorText }]
  if (!/^(@|\*|(\*\.)?[\w-]{1,63}(\.[\w-]{1,63})*)$/.test(name))
    return [{ code: Code.WRONG_NODE_NAME, recordData: entries[0]?.RDATA, checkedAttribute: 'name' }]
  if (count('CNAME') > 1) return whole(Code.MULTIPLE_CNAME_ERROR, 'Multiple CNAME records')
  if (isTop && count('SOA') !== 1) return whole(Code.SOA_ERROR, 'В зоне должна быть одна SOA-запись')
  if (isTop && !count('NS')) return whole(Code.NO_NS_IN_ROOT, 'В корне зоны нет NS-записей')
  if (!isTop && count('SOA')) return whole(Code.SOA_RECORD_NOT_IN_ROOT, 'SOA-запись возможна только в корне зоны')
  if (isTop ? count('CNAME') : entries.slice(1).some((other) => clash(entries[0]!, other)))
    return whole(Code.CONFLICT_RECORD_TYPES_ERROR, 'Записи этих типов не могут находиться в одной подзоне')
  return entries.flatMap(({ TYPE, RDATA }) =>
    Object.entries(RDATA).flatMap(([field, value]) => {
      const code = fieldFault(TYPE, field, String(value))
      return code ? [{ code, recordData: RDATA, checkedAttribute: field.toLowerCase() }] : []
    }),
  )
}
