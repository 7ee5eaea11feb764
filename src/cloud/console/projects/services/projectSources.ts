/** Where the services of a project come from: the cloud services' one list, and every product that has its own. */
import { allOf, equals, notEquals, oneOf, search } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type Service, type ServiceType } from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import type { CloudProduct, ProjectEntry, ProjectQuery, ProjectSource } from '../../products/cloudProduct'
import { loadCloudProducts } from '../../products/cloudProducts'
import { projectEntry } from '../../products/records'
import { CLOUD_DATABASE_TYPES, useCloudFeatures } from '../../settings/cloudFeatures'

/** A kind of service, as projects count and filter them. */
export type ServiceGroup = Pick<ProjectSource, 'key' | 'filterTitle' | 'countIcon' | 'countText'>

export interface ProjectService extends ProjectEntry {
  /** The key of its group. */
  group: string
  loadCard: ProjectSource['loadCard']
  /** The property by which its card takes the record. */
  cardProperty: 'service' | 'record'
}

export interface Source {
  key: string
  groups: ServiceGroup[]
  /** A failure of this source doesn't fail the project's page. */
  isSpare?: boolean
  /** Without `groups`: of all its groups. */
  list(
    query: ProjectQuery & { groups?: string[] },
    options?: RequestOptions,
  ): Promise<{ items: ProjectService[]; totalCount: number }>
}

const cloudGroups: (ServiceGroup & { types: readonly ServiceType[] })[] = [
  {
    key: 'database',
    types: CLOUD_DATABASE_TYPES,
    filterTitle: () => t('Облачные БД'),
    countIcon: 'cloudDatabase-16-outlined',
    countText: (count) => t('БД|БД|БД', count),
  },
  {
    key: 's3',
    types: ['S_3'],
    filterTitle: () => t('Объектное хранилище'),
    countIcon: 's3-16-outlined',
    countText: (count) => t('Бакет|Бакета|Бакетов', count),
  },
  { key: 'cdn', types: ['CDN'], filterTitle: () => 'CDN', countIcon: 'group-16-outlined', countText: () => 'CDN' },
]

const loadPlainCard = () => import('./CloudProjectsCommonServiceCard.vue')

function cloudSource(products: CloudProduct[]): Source {
  const cards = products.flatMap(({ serviceCard }) => serviceCard ?? [])
  const entryOf = (service: Service): ProjectService => ({
    ...projectEntry(service),
    group: cloudGroups.find(({ types }) => types.includes(service.type))?.key ?? '',
    loadCard: cards.find(({ types }) => types.includes(service.type))?.load ?? loadPlainCard,
    cardProperty: 'service',
  })
  return {
    key: 'cloud',
    groups: cloudGroups,
    async list({ projectId, offset, limit, sort, search: text = '', regions = [], groups = [] }, options) {
      const types = cloudGroups.filter(({ key }) => groups.includes(key)).flatMap((group) => group.types)
      const filter = allOf(
        oneOf('type', types),
        equals('project_id', projectId),
        notEquals('type', 'NETWORK_DRIVE') + useCloudFeatures().hiddenInProjectsFilter,
        search(['display_name', 'description', 'ip'], text),
        oneOf('region', regions),
      )
      const request = { offset, limit, filter, sort: `${sort.key} ${sort.order}` }
      const reply = await createServiceClient(CloudServiceHttpClient).getList(request, options)
      return { items: (reply.service ?? []).map(entryOf), totalCount: reply.total_count ?? 0 }
    },
  }
}

const productSource = (own: ProjectSource): Source => ({
  key: own.key,
  groups: [own],
  isSpare: true,
  async list(query, options) {
    const { items, totalCount } = await own.list(query, options)
    const drawn = { group: own.key, loadCard: own.loadCard, cardProperty: 'record' as const }
    return { items: items.map((entry) => ({ ...entry, ...drawn })), totalCount }
  },
})

export async function loadProjectSources() {
  const products = await loadCloudProducts()
  const own = products.flatMap(({ inProjects }) => inProjects ?? []).sort((a, b) => a.key.localeCompare(b.key))
  return [cloudSource(products), ...own.map(productSource)]
}
