import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyDnsClient, type DnsRecord } from '@/service-definitions/dns.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { toDomainKey } from '../domainRules'
import { EMPTY_DNS_NODE, type DnsNode } from './dnsModel'
import { zoneRefusals } from './refusals'

const listIn = <Item>(reply: Item[] | { code?: string }) =>
  accept<{ list?: Item[]; error?: { code?: string } }, 'list'>(
    Promise.resolve(Array.isArray(reply) ? { list: reply } : { error: reply }),
    'list',
    zoneRefusals(),
  )

/** The nodes come with their records or not at all: a node that only seems empty would be saved so. */
export async function readZone(options: RequestOptions, fqdn: string): Promise<DnsNode[]> {
  const client = createServiceClient(LegacyDnsClient)
  const [nodesReply, recordsReply] = await Promise.all([
    client.getDomainNodesList({ fqdn }, options),
    client.getAllRecords({ fqdn }, options),
  ])
  const nodes = await listIn(nodesReply)
  const byNode = new Map<string, DnsRecord[]>()
  for (const record of await listIn(recordsReply)) {
    const name = toDomainKey(record.NAME)
    byNode.set(name, [...(byNode.get(name) ?? []), record])
  }
  return nodes.map(({ name: given, origin, isRoot }) => {
    const name = toDomainKey(given ?? '')
    const records = byNode.get(name) ?? []
    return { ...EMPTY_DNS_NODE, name, origin: toDomainKey(origin ?? ''), isRoot, isCollapsed: !isRoot, records }
  })
}
