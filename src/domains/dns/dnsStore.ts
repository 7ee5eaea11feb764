import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { AppError } from '@/core/errors/errors'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  LegacyDnsClient,
  type DnsChangeReply,
  type DnsRecord,
  type DnsZoneError,
  type NameServerState,
} from '@/service-definitions/dns.legacy'
import type { NameServer } from '@/service-definitions/domains.legacy'
import { defineTopicStore } from '@/session/topicStore'
import type { Domain } from '../domainModel'
import { toDomainKey, toShownName } from '../domainRules'
import { useDomainStore } from '../domainStore'
import { EMPTY_DNS_NODE, isSameNode, mergeRecords, recordKey, toAsciiRecordData, type DnsNode } from './dnsModel'
import { readZone } from './readZone'
import { delegationRefusals, DnsZoneRefusal, nameServerRefusal, refusalInOwnWords } from './refusals'

const holdsZone = (nodes: DnsNode[], { origin }: DnsNode) => nodes.some((node) => node.origin === origin)

/** A node that is new to its zone is appended; another zone stays as it is. */
function setNodeRecords(nodes: DnsNode[], node: DnsNode, records: DnsRecord[]) {
  if (nodes.some((known) => isSameNode(known, node)))
    return nodes.map((known) => (isSameNode(known, node) ? { ...known, records } : known))
  return holdsZone(nodes, node)
    ? [...nodes, { ...EMPTY_DNS_NODE, name: node.name, origin: node.origin, records }]
    : nodes
}

/** Brings a reply into the form that `accept` reads: these methods put their errors into `data`. */
async function answerTo<Data extends object>(request: Promise<DnsChangeReply<Data>>) {
  const { success, data }: DnsChangeReply<Data> = (await request) ?? {}
  const isEmpty = (success ?? data) === undefined
  const brought: Partial<Data> = success && data ? data : {}
  return { ...brought, success: isEmpty ? undefined : Boolean(success), error: data?.errors }
}

const zoneRefusal = (errors?: DnsZoneError[]) => new DnsZoneRefusal(errors)
const storedRecords = (
  request: Promise<DnsChangeReply<{ records?: DnsRecord[] }>>,
  refusal: (errors?: DnsZoneError[]) => Error = zoneRefusal,
) => accept(unlessRefused(answerTo(request), refusal), 'records', refusal)

/** The zone and the name servers of the domain that was loaded last. Both are always read past the cache. */
export const useDnsStore = defineTopicStore('dns', (topic) => {
  const client = createServiceClient(LegacyDnsClient)
  const domainStore = useDomainStore()

  const zone = topic.resource({ empty: (): DnsNode[] => [], read: readZone })
  const showRecordsOf = (node: DnsNode) => ({
    show: (nodes: DnsNode[], records: DnsRecord[]) => setNodeRecords(nodes, node, records),
  })

  /** `listFor` gets the node as it is now, if it is there, and gives all records that it shall have. */
  const saveNode = (node: DnsNode, listFor: (newest: DnsNode | undefined) => DnsRecord[]) =>
    zone.edit(async (nodes) => {
      if (!holdsZone(nodes, node)) throw new RefusalError()
      const records = listFor(nodes.find((known) => isSameNode(known, node)))
      return storedRecords(client.updateZone({ fqdn: node.origin, records }))
    }, showRecordsOf(node))

  /**
   * Saves a list that was made from `node.records`, names in ASCII; the node's zone must be the loaded one. What was added or
   * removed elsewhere meanwhile stays so. Throws a `DnsZoneRefusal`.
   */
  const updateZone = (node: DnsNode, records: DnsRecord[]) =>
    saveNode(node, (newest) => {
      const merged = newest && mergeRecords(node.records, records, newest.records)
      if (merged?.length) return merged
      throw new AppError(t('Эти записи уже изменились. Ничего не сохранено: откройте их заново.'))
    })

  const addSubzone = (node: DnsNode) =>
    saveNode(node, (newest) => {
      if (!newest) return node.records
      throw new RefusalError('EXISTS', { EXISTS: { text: t('Такая подзона уже добавлена'), field: 'NAME' } })
    })

  /** To a node of any zone; one that is not there yet is made. Throws a `DnsZoneRefusal`. */
  async function addRecord(node: DnsNode, record: DnsRecord, replaceConflict = false) {
    async function findAdded() {
      const name = toDomainKey(node.name)
      const records = (await readZone(freshReadOptions(), node.origin)).find((known) => known.name === name)?.records
      return records?.some((stored) => recordKey(stored) === recordKey(record)) && { records, name }
    }
    async function send() {
      const request = client.addRecord({
        origin: node.origin,
        nodeName: node.name,
        recordType: record.TYPE,
        recordData: toAsciiRecordData(record),
        replaceConflict,
      })
      const records = await storedRecords(request)
      return { records, name: toDomainKey((await request).data?.nodeName ?? node.name) }
    }
    await zone.change(() => attempt(send, { done: findAdded }), {
      show: (nodes, { name, records }) => setNodeRecords(nodes, { ...node, name }, records),
    })
  }

  const discardNode = (node: DnsNode) =>
    zone.change(
      () => storedRecords(client.discardNode({ fqdn: node.origin, node: node.name }), refusalInOwnWords),
      showRecordsOf(node),
    )

  const removeNode = (node: DnsNode) => {
    const isMeant = (known: DnsNode) => isSameNode(known, node)
    const request = { fqdn: toShownName(node.origin), node: node.name }
    const send = () => accept(answerTo(client.deleteNode(request)), 'success', refusalInOwnWords)
    const isGone = async () => !(await zone.lookUp(node.origin)).some(isMeant)
    return zone.change(() => attempt(send, { done: isGone }), {
      show: (nodes) => nodes.filter((known) => !isMeant(known)),
    })
  }

  async function getPlainZone({ fqdn }: Pick<Domain, 'fqdn'>) {
    const reply = client
      .getPlainZone({ fqdn })
      .then(({ data }) => (typeof data === 'string' ? { text: data } : { error: data?.errors }))
    return accept(reply, 'text', refusalInOwnWords)
  }

  // Name servers

  const nameServers = topic.resource({
    empty: (): NameServerState => ({}),
    read: (options, fqdn: string) => client.getDnsServers({ fqdn }, options),
  })

  /** Hands them to the domain store as well. */
  async function loadDomainDnsServers(domain: Domain) {
    const state = await nameServers.load(domain.fqdn)
    domainStore.setDomainDnsServers(domain, state)
    return state
  }

  async function changeNameServers(
    domain: Domain,
    send: () => Promise<DnsChangeReply<NameServerState>>,
    refusal: (code?: number) => RefusalError,
  ) {
    const state = await nameServers.change(
      async () => {
        const request = send()
        await accept(answerTo(request), 'success', (errors) => refusal(errors?.[0]?.code))
        return (await request).data ?? {}
      },
      { key: domain.fqdn, show: (known, changed) => ({ ...known, ...changed }) },
    )
    domainStore.setDomainDnsServers(domain, state)
    return state
  }

  const updateDomainNS = (domain: Domain, ns: NameServer[]) =>
    changeNameServers(domain, () => client.updateDomainNS({ fqdn: domain.fqdn, ns }), nameServerRefusal)
  const delegateToZorun = (domain: Domain) =>
    changeNameServers(
      domain,
      () => client.delegateToZorun({ fqdn: domain.fqdn }),
      (code) => new RefusalError(code, delegationRefusals()),
    )

  return {
    zone,
    nodes: computed(() => zone.data),
    /** Loads the nodes with their records. */
    loadNodes: ({ fqdn }: Pick<Domain, 'fqdn'>) => zone.load(toDomainKey(fqdn)),
    updateZone,
    addSubzone,
    addRecord,
    discardNode,
    removeNode,
    getPlainZone,
    nameServers,
    loadDomainDnsServers,
    updateDomainNS,
    delegateToZorun,
  }
})
