import { computed, ref } from 'vue'
import type { DnsRecord, DnsRecordType } from '@/service-definitions/dns.legacy'
import {
  allowedRecordTypes,
  createEmptyRecordData,
  createRecord,
  dataKey,
  excludeRecordTypes,
  isApex,
  recordKey,
  ROOT_RECORD_TYPES,
  toAsciiRecordData,
  toUnicodeRecordData,
  withBareText,
  type DnsNode,
} from '../dnsModel'
import { applyMailProviderRecords, isSpf, joinSpf, type MailProvider } from '../templates'

/** The kind of records that a subzone carries; "A" stands for all ordinary types. */
export type SubzoneRecordMode = 'A' | 'NS' | 'CNAME'
export const SUBZONE_RECORD_MODE_OPTIONS: { value: SubzoneRecordMode; title: string }[] = [
  { value: 'A', title: 'A, AAAA, CAA. MX, SRV, TXT' },
  { value: 'NS', title: 'NS' },
  { value: 'CNAME', title: 'CNAME' },
]

type DraftRecord = DnsRecord & { uid: string }

let lastUid = 0
const withUid = (record: DnsRecord): DraftRecord => ({ uid: `Record-${++lastUid}`, ...record })

/** Nothing was typed into it. */
function isBlank({ TYPE, RDATA }: DnsRecord) {
  const empty = createEmptyRecordData(TYPE)
  return Object.entries(RDATA).every(
    ([field, value]) => value === '' || value === empty[field] || Number(value) === empty[field],
  )
}

/** A node's records while they are edited, names in Unicode. Those of other types than `types` are not shown, but kept. */
export function useNodeDraft(node: DnsNode, isTechnical = false) {
  const records = ref(node.records.map((record) => withUid({ ...record, RDATA: toUnicodeRecordData(record) })))

  const storedMode = (['CNAME', 'NS'] as const).find((type) => node.records.some(({ TYPE }) => TYPE === type)) ?? 'A'
  const mode = ref<SubzoneRecordMode | null>(isApex(node) || isTechnical ? null : storedMode)
  const types = computed((): DnsRecordType[] => {
    if (!mode.value) return allowedRecordTypes(node, isTechnical)
    return mode.value === 'A' ? ROOT_RECORD_TYPES : [mode.value]
  })

  function ofMode<Item extends DnsRecord>(all: Item[]) {
    if (!mode.value) return all
    return mode.value === 'A' ? excludeRecordTypes(all, ['NS', 'CNAME']) : all.filter(({ TYPE }) => TYPE === mode.value)
  }

  const stored = new Set(node.records.map(recordKey))
  const isStored = (record: DnsRecord) => stored.has(recordKey(record))
  const storedUids = new Set(records.value.map(({ uid }) => uid))
  /** Only a record that was just added may stay blank: an emptied one is a slip, since removing has its own button. */
  const isUnused = (record: DraftRecord) => isBlank(record) && !storedUids.has(record.uid)

  function toSend(): DnsRecord[] {
    const filled = ofMode(records.value).filter((record) => !isUnused(record))
    const isRepeatedServer = (record: DnsRecord) =>
      record.TYPE === 'NS' && filled.find((other) => dataKey(other) === dataKey(record)) !== record
    const sent = filled
      .filter((record) => !isRepeatedServer(record))
      .map((record) => (isStored(record) ? record : withBareText(record)))
      .map((record) => ({ NAME: record.NAME, RDATA: toAsciiRecordData(record), TTL: record.TTL, TYPE: record.TYPE }))
    const typedSpf = sent.findLast((record) => isSpf(record) && !isStored(record))
    const others = sent.filter((record) => record !== typedSpf)
    return (typedSpf && joinSpf(others, typedSpf)) ?? sent
  }

  function add(type: DnsRecordType) {
    const record = withUid(createRecord(node.name, type))
    records.value.push(record)
    return record
  }

  function applyMailTemplate(provider: MailProvider) {
    const draft = { name: node.name, records: records.value as DnsRecord[] }
    applyMailProviderRecords(draft, provider)
    records.value = draft.records.map(withUid)
  }

  return {
    mode,
    types,
    shown: computed(() => types.value.flatMap((type) => records.value.filter(({ TYPE }) => TYPE === type))),
    /** Saving in this mode removes records that the node has now. */
    dropsRecords: computed(() => ofMode(node.records).length < node.records.length),
    /** Stored records are not validated again: an old one that today's rules refuse must not block the others. */
    needsCheck: (record: DraftRecord) => !isUnused(record) && !isStored(record),
    add,
    remove: ({ uid }: DraftRecord) => (records.value = records.value.filter((record) => record.uid !== uid)),
    applyMailTemplate,
    toSend,
  }
}
