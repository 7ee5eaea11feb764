/** A zone as the panel sees it: nodes with their records. Names are kept in ASCII. */
import { toAsciiDomain } from '@/core/text/domainNames'
import type { DnsRecord, DnsRecordData, DnsRecordType } from '@/service-definitions/dns.legacy'
import { toShownName } from '../domainRules'

/** The apex or a subzone. */
export interface DnsNode {
  /** Its own labels: "shop"; "@" for the apex. */
  name: string
  /** The zone's name. */
  origin: string
  records: DnsRecord[]
  /** As the list shows it at first. */
  isCollapsed: boolean
  isRoot?: boolean
}

export const APEX = '@'
export const EMPTY_DNS_NODE: Readonly<DnsNode> = { name: '', origin: '', records: [], isCollapsed: true }
export const CaaTag = { Issue: 'issue', Issuewild: 'issuewild', Iodef: 'iodef' } as const
export const DOMAIN_NAME_FIELDS = ['MNAME', 'RNAME', 'CNAME', 'EXCHANGE', 'NSDNAME', 'TARGET']

export const ROOT_RECORD_TYPES: DnsRecordType[] = ['A', 'AAAA', 'CAA', 'MX', 'SRV', 'TXT']
export const SUBZONE_RECORD_TYPES: DnsRecordType[] = [...ROOT_RECORD_TYPES, 'NS', 'CNAME']
export const TECHNICAL_DOMAIN_RECORD_TYPES: DnsRecordType[] = ['MX', 'SRV', 'TXT']

const emptyData: Record<DnsRecordType, DnsRecordData> = {
  A: { ADDRESS: '' },
  AAAA: { ADDRESS: '' },
  NS: { NSDNAME: '' },
  CAA: { FLAGS: 0, TAG: CaaTag.Issue, VALUE: '' },
  CNAME: { CNAME: '' },
  TXT: { TXTDATA: '' },
  SRV: { PRIORITY: 0, WEIGHT: 0, PORT: 0, TARGET: '', SERVICE: '', PROTO: '' },
  SOA: { EXPIRE: 0, MINIMUM: 0, MNAME: '', REFRESH: 0, RETRY: 0, RNAME: '', SERIAL: 0 },
  MX: { PREFERENCE: 10, EXCHANGE: '' },
  PTR: { PTRDNAME: '' },
  NAPTR: { ORDER: 0, PREFERENCE: 0, FLAGS: '', SERVICES: '', REGEXP: '', REPLACEMENT: '' },
}
export const createEmptyRecordData = (type: DnsRecordType): DnsRecordData => ({ ...emptyData[type] })

export const createRecord = (NAME: string, TYPE: DnsRecordType, RDATA = createEmptyRecordData(TYPE)): DnsRecord => ({
  NAME,
  RDATA,
  TTL: 300,
  TYPE,
})

type Content = Pick<DnsRecord, 'TYPE' | 'RDATA'>

const convertNames = ({ RDATA }: Content, convert: (name: string) => string): DnsRecordData =>
  Object.fromEntries(
    Object.entries(RDATA).map(([field, value]) => [
      field,
      value && DOMAIN_NAME_FIELDS.includes(field) ? convert(String(value)) : value,
    ]),
  )
export const toAsciiRecordData = (record: Content) => convertNames(record, toAsciiDomain)
export const toUnicodeRecordData = (record: Content) => convertNames(record, toShownName)

/**
 * Without the blanks and quotes that guides put around it: '"v=spf1 …"' is no SPF record, and nobody sees why. A long key
 * comes in several quoted pieces, and from a mail server's file in brackets: '( "v=DKIM1; …" "p=…" ) ; a comment'.
 */
export function bareText(text: unknown) {
  const typed = String(text).trim()
  const isQuoted = /^(\(\s*)?("[^"]*"\s*)+(\)[^"]*)?$/.test(typed)
  return isQuoted ? typed.replace(/[^"]*"([^"]*)"[^"]*/g, '$1').trim() : typed
}
/** As a typed record goes out. */
export const withBareText = <Item extends Content>(record: Item): Item =>
  record.TYPE === 'TXT' ? { ...record, RDATA: { TXTDATA: bareText(record.RDATA.TXTDATA) } } : record

/** The form in which host names are compared. */
export const toAbsoluteAsciiName = (name = '') => toAsciiDomain(name.toLowerCase().replace(/\.?$/, '.'))

/** Equal for data that say the same: a form turns numbers into text, and the server adds the final dot. */
export const dataKey = (record: Content) =>
  JSON.stringify(
    Object.entries(convertNames(record, toAbsoluteAsciiName))
      .map(([field, value]) => `${field}=${value}`)
      .sort(),
  )

const shownFields: Partial<Record<DnsRecordType, string[]>> = {
  SRV: ['PRIORITY', 'WEIGHT', 'PORT', 'TARGET'],
  SOA: ['MNAME', 'RNAME', 'SERIAL', 'REFRESH', 'RETRY', 'EXPIRE', 'MINIMUM'],
}

export function formatDnsRecordData(record: Content) {
  const data = toUnicodeRecordData(record)
  if (record.TYPE === 'CAA') data.VALUE = `"${data.VALUE}"`
  const fields = shownFields[record.TYPE] ?? Object.keys(emptyData[record.TYPE] ?? data)
  return fields.map((field) => data[field]).join(' ')
}

type Place = Pick<DnsNode, 'name' | 'origin'>

export const isApex = ({ name }: Pick<DnsNode, 'name'>) => name === APEX
export const isSameNode = (one: Place, other: Place) => one.name === other.name && one.origin === other.origin
/** "shop.пример.рф" */
export const nodeTitle = (node: Place) => toShownName(isApex(node) ? node.origin : `${node.name}.${node.origin}`)
/** "shop"; of the apex the domain's name. */
export const nodeShortName = (node: Place) => toShownName(isApex(node) ? node.origin : node.name)

/** A CNAME to its own node: no address is ever found. */
export const pointsToItself = ({ RDATA }: Content, node: Place) =>
  toAbsoluteAsciiName(String(RDATA.CNAME)) === toAbsoluteAsciiName(nodeTitle(node))

/** What may be added to a node. */
export function allowedRecordTypes(node: Pick<DnsNode, 'name'>, isTechnical = false) {
  if (isTechnical) return TECHNICAL_DOMAIN_RECORD_TYPES
  return isApex(node) ? ROOT_RECORD_TYPES : SUBZONE_RECORD_TYPES
}

/** The apex, then by depth, then by name. */
export function sortDnsNodes<Node extends Pick<DnsNode, 'name'>>(nodes: readonly Node[]) {
  const depth = (node: Node) => (isApex(node) ? 0 : node.name.split('.').length)
  return [...nodes].sort((a, b) => depth(a) - depth(b) || Number(a.name > b.name) - Number(a.name < b.name))
}

export const excludeRecordTypes = <Item extends Content>(records: Item[], types: DnsRecordType | DnsRecordType[]) =>
  records.filter(({ TYPE }) => ![types].flat().includes(TYPE))

/** In a subzone a CNAME stands alone, and NS records stand only beside each other. */
export function hasRecordConflict(records: Content[], { TYPE }: Pick<DnsRecord, 'TYPE'>, node: Pick<DnsNode, 'name'>) {
  if (isApex(node)) return false
  if (TYPE === 'CNAME') return records.length > 0
  if (TYPE === 'NS') return records.some((other) => other.TYPE !== 'NS')
  return records.some((other) => other.TYPE === 'NS' || other.TYPE === 'CNAME')
}

export const recordKey = (record: Content) => record.TYPE + dataKey(record)

function without(records: DnsRecord[], others: DnsRecord[]) {
  const keys = new Set(others.map(recordKey))
  return records.filter((record) => !keys.has(recordKey(record)))
}

/**
 * `edited` was made from `opened`. What others have added or removed since then, `newest` tells, and that holds too.
 * Nothing when both have changed one record, each in his own way: with both addresses half of the visitors would go astray.
 */
export function mergeRecords(opened: DnsRecord[], edited: DnsRecord[], newest: DnsRecord[]) {
  const addedHere = without(edited, [...opened, ...newest])
  const addedThere = without(newest, [...opened, ...edited])
  const goneForBoth = without(opened, [...edited, ...newest])
  const isContested = ({ TYPE }: DnsRecord) =>
    [addedHere, addedThere].every((added) => added.some((record) => record.TYPE === TYPE))
  if (goneForBoth.some(isContested)) return undefined
  return [...without(newest, without(opened, edited)), ...addedHere]
}
