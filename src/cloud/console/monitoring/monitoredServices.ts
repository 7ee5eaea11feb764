/** Finds what monitoring can watch: servers, and databases that have a monitored resource. */
import { allOf, equals, oneOf, search } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient, type Service } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { inParts } from '@/uikit/utilities'
import { mergePagedSources } from '../lists/mergePagedSources'
import { serviceEntity } from '../products/cloudServiceKind'
import { CLOUD_DATABASE_TYPES } from '../settings/cloudFeatures'

export interface MonitoredService {
  /** The service's own id, by which its avatar is found. */
  id: string
  /** The id by which rule sets and alerts name the service. */
  resourceId: string
  name: string
  /** A server's address: names need not be unique. */
  address?: string
  path: string
  icon2x: string
  avatarType: 'VPS' | 'CLOUD_DB'
  createdAt: number
}

const fromServer = (server: VpsInfo): MonitoredService => ({
  id: server.id,
  resourceId: server.id,
  name: server.display_name ?? '',
  address: server.ip_address,
  path: `/cloud/servers/${encodeURIComponent(server.slug)}`,
  icon2x: server.software?.metadata?.icon2x ?? '',
  avatarType: 'VPS',
  createdAt: Date.parse(server.date_create ?? '') || 0,
})

function fromDatabase(database: Service, resourceId = database.monitorable_resources?.[0] ?? ''): MonitoredService {
  const { id, displayName: name, href: path, icon2x } = serviceEntity(database)
  const createdAt = Date.parse(database.created_at ?? '') || 0
  return { id, resourceId, name, path, icon2x, avatarType: 'CLOUD_DB', createdAt }
}

type Page = { offset?: number; limit?: number }

async function listServers(filter: string, page?: Page, options = freshReadOptions()) {
  const request = { ...page, filter, sort: 'date_create desc' }
  const { vps, total_count } = await createServiceClient(ManageServiceHttpClient).getList(request, options)
  return { items: (vps ?? []).map(fromServer), totalCount: Number(total_count ?? 0) }
}

async function listDatabases(filter: string, page?: Page, options = freshReadOptions()) {
  const request = { ...page, filter: allOf(oneOf('type', CLOUD_DATABASE_TYPES), filter), sort: 'created_at desc' }
  const { service, total_count } = await createServiceClient(CloudServiceHttpClient).getList(request, options)
  return { databases: service ?? [], totalCount: Number(total_count ?? 0) }
}

/** In the order of the ids; what no longer exists is left out. */
export async function findByResources(resourceIds: string[] = []) {
  const ids = [...new Set(resourceIds)].filter(Boolean)
  const found = new Map<string, MonitoredService>()
  for (const part of inParts(ids, 50)) {
    const page = { limit: part.length }
    const [servers, { databases }] = await Promise.all([
      listServers(oneOf('id', part), page),
      listDatabases(oneOf('monitorable_resources', part), page),
    ])
    for (const server of servers.items) found.set(server.id, server)
    for (const database of databases)
      for (const id of database.monitorable_resources ?? []) found.set(id, fromDatabase(database, id))
  }
  return ids.flatMap((id) => found.get(id) ?? [])
}

/** A database before a server of the same name: its page is what leads here. */
export async function findBySlug(slug: string) {
  const filter = equals('slug', slug)
  const [servers, { databases }] = await Promise.all([listServers(filter), listDatabases(filter)])
  return [...databases.map((database) => fromDatabase(database)), ...servers.items].find(({ resourceId }) => resourceId)
}

/** The newest `count` whose name holds the text. */
export async function searchServices(text: string, count: number, options: RequestOptions) {
  const filter = search(['display_name'], text)
  const { items, totalCount } = await mergePagedSources({
    sources: [
      { key: 'vps', request: (page) => listServers(filter, page, options) },
      {
        key: 'cloud',
        async request(page) {
          const { databases, totalCount } = await listDatabases(filter, page, options)
          return { items: databases.map((database) => fromDatabase(database)), totalCount }
        },
      },
    ],
    pageSize: count,
    chunkSize: 60,
    sort: [{ prop: 'createdAt', dir: 'desc' }],
  })
  return { items: items.filter(({ resourceId }) => resourceId), hasMore: totalCount > count }
}
