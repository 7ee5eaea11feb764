/** The DNS section of the older panel. A zone is changed node by node, never as a whole. */
import { asRead, defineService, names, panel, repeatable } from './defineService'
import type { NameServer } from './domains.legacy'

export const DnsRecordType = names('A', 'AAAA', 'NS', 'CAA', 'CNAME', 'TXT', 'SRV', 'SOA', 'MX', 'PTR', 'NAPTR')
export type DnsRecordType = keyof typeof DnsRecordType

export const DnsZoneErrorCode = {
  WRONG_ORIGIN: 1,
  WRONG_NODE_NAME: 2,
  CONFLICT_RECORD_TYPES_ERROR: 3,
  SOA_ERROR: 4,
  WRONG_NS_IN_ROOT: 5,
  SOA_RECORD_NOT_IN_ROOT: 6,
  MULTIPLE_CNAME_ERROR: 7,
  NO_NS_IN_ROOT: 8,
  WRONG_TTL: 9,
  WRONG_IP_V4: 10,
  WRONG_IP_V6: 11,
  WRONG_DOMAIN_NAME: 12,
  WRONG_INT16: 13,
  WRONG_PTR_NAME: 14,
  EMPTY_TXT: 15,
  WRONG_INT32: 16,
  CONTAINS_CONTROL_SYMBOLS: 17,
  OUT_OF_ZONE_DATE: 18,
  INCORRECT_ESCAPING: 19,
  WRONG_CAA_VALUE: 20,
  WRONG_CAA_FLAGS: 21,
  WRONG_CAA_TAG: 22,
} as const
export const NameServerError = { Unusable: 3001, RenewalNeeded: 3002 } as const

/** By upper-case field name; which fields there are, the type says. */
export type DnsRecordData = Record<string, string | number>
export interface DnsRecord {
  TYPE: DnsRecordType
  /** Of the node that holds it, in ASCII; "@" for the apex. */
  NAME: string
  /** Seconds. */
  TTL: number
  RDATA: DnsRecordData
}
export interface DnsZoneError {
  code: number
  errorText?: string
  /** Of the record that failed; absent where the zone as a whole is wrong. */
  recordData?: DnsRecordData
  /** The field that failed, in any letter case. */
  checkedAttribute?: string
}
export interface NameServerState {
  ns?: NameServer[]
  isOur?: boolean
  dozuz?: number
}
/** With `errors`, even an empty list of them, nothing was changed. */
export interface DnsChangeReply<Data = object> {
  success?: boolean
  data?: Data & { errors?: DnsZoneError[] }
}

type Named = { fqdn: string }
type Records = { records?: DnsRecord[] }
const read = asRead.defaults

export class LegacyDnsClient extends defineService('legacy.LegacyDnsClient', {
  getDnsServers: panel<Named, NameServerState>('dns', 'get_dns_servers', read),
  getPlainZone: panel<Named, { data?: string | { errors?: DnsZoneError[] } }>('dns', 'get_plain_zone', read),
  /** `code`: e.g. "NOT_FOUND_ERROR". */
  getDomainNodesList: panel<Named, { name?: string; origin?: string; isRoot?: boolean }[] | { code?: string }>(
    'dns',
    'get_node_list',
    read,
  ),
  getAllRecords: panel<Named, DnsRecord[] | { code?: string }>('dns', 'get_all_records', read),
  /** The servers' names travel in Unicode. */
  updateDomainNS: panel<Named & { ns: NameServer[] }, DnsChangeReply<NameServerState>>(
    'dns',
    'update_ns',
    repeatable.defaults,
  ),
  delegateToZorun: panel<Named, DnsChangeReply<NameServerState>>('dns', 'delegate_zorun', repeatable.defaults),
  /** Answers with all records of the node. */
  addRecord: panel<
    {
      origin: string
      nodeName: string
      recordType: DnsRecordType
      recordData: DnsRecordData
      /** Removes the records that can't stand beside the new one. */
      replaceConflict: boolean
    },
    DnsChangeReply<Records & { nodeName?: string }>
  >('dns', 'add_record'),
  /** Here alone `fqdn` travels in Unicode. */
  deleteNode: panel<Named & { node: string }, DnsChangeReply>('dns', 'delete_node'),
  discardNode: panel<Named & { node: string }, DnsChangeReply<Records>>('dns', 'discard_node', repeatable.defaults),
  /** Replaces all records of one node. Only the records say which, so there must be one at least. */
  updateZone: panel<Named & { records: DnsRecord[] }, DnsChangeReply<Records>>(
    'dns',
    'update_zone',
    repeatable.defaults,
  ),
}) {}
