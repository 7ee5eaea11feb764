/*
 * Connects registries to the console: pinned entries, lists inside projects, the creation entry
 * and billing. Reads for pins and projects go through `list`, which flattens the service's reply,
 * and are then mapped to the shapes the console takes. Changes of pin and project go through the
 * store, while a rank is written by the service directly. The store is looked up inside the calls,
 * not while the module loads.
 */
import {
  billedGroup,
  changesByEvent,
  cloudEntity,
  projectEntry,
  type CloudProduct,
  type EntityKind,
  type ProjectSource,
} from '@/cloud/console'
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import type { PageRequest, Registry } from '@/service-definitions/registry.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { REGISTRY_LIST_LIMIT } from './model/constants'
import { projectFilter } from './model/filters'
import { registryPath, registryPicture } from './model/paths'
import { useRegistryStore } from './model/registryStore'

const icon = 'layer-20-outlined'

const registryEntity = (registry: Registry) =>
  cloudEntity(registry, { type: 'REGISTRY', icon, href: registryPath(registry) })

const service = () => useRegistryStore().api.registry

/**
 * A reply without a list counts as empty, and a total that is missing or isn't a number counts as
 * 0, so callers need no checks of their own.
 */
async function list(request: PageRequest, options?: RequestOptions) {
  const { registry_list } = await service().listRegistries(request, options)
  return { registries: registry_list?.registry ?? [], totalCount: Number(registry_list?.total) || 0 }
}

const kind: EntityKind = {
  type: 'REGISTRY',
  busTopic: 'registry',
  changeOf: changesByEvent('cloud.registry.registry'),
  async listPinned(options) {
    // A single page is requested, lowest rank first, so the limit of 100 also bounds how many
    // pinned registries are asked for.
    const request = { filter: equals('ui_pinned', true), sort: 'display_rank asc', limit: String(REGISTRY_LIST_LIMIT) }
    return (await list(request, options)).registries.map(registryEntity)
  },
  // Undefined when the filter finds nothing.
  find: async (id, options) => (await list({ filter: equals('id', id) }, options)).registries.map(registryEntity)[0],
  setPinned: (id, isPinned, afterRank) => useRegistryStore().updatePinned(id, isPinned, afterRank),
  updateRank: (registry_id, update) =>
    accept(accept(service().updateRegistryDisplayRank({ registry_id, ...update }), 'data'), 'display_rank'),
  moveToProject: (id, projectId) => useRegistryStore().updateProject(id, projectId),
}

const inProjects: ProjectSource = {
  key: 'registry',
  filterTitle: () => t('Реестр контейнеров'),
  countIcon: 'layer-16-outlined',
  countText: (count) => t('Реестр|Реестра|Реестров', count),
  async list(query, options) {
    const { offset, limit, sort } = query
    // The service takes numbers as text and knows `display_name` as `name`; other sort keys pass
    // unchanged. An offset of 20, a limit of 10 and `display_name` ascending become '20', '10' and
    // 'name asc'.
    const request = {
      offset: String(offset),
      limit: String(limit),
      filter: projectFilter(query),
      sort: `${sort.key === 'display_name' ? 'name' : sort.key} ${sort.order}`,
    }
    const { registries, totalCount } = await list(request, options)
    return { items: registries.map(projectEntry), totalCount }
  },
  loadCard: () => import('./list/CloudProjectsCommonCloudRegistryCard.vue'),
}

export const registryProduct: CloudProduct = {
  kind,
  inProjects,
  createEntry: () => ({
    title: t('Реестр контейнеров'),
    description: t('Хранилище образов и Helm-чартов для сборки и доставки приложений'),
    icon,
    path: '/cloud/registry/create',
    order: 70,
  }),
  async loadBilledGroups(options) {
    // This goes through the store's `listRegistries` and not through `list` above. A daily price
    // that is missing or isn't a number adds 0 to the bill's group.
    const items = (await useRegistryStore().listRegistries(options)).map((registry) => ({
      name: registry.name,
      totalRate: Number(registry.price_day) || 0,
      dateOrder: registry.created_at,
      link: registryPath(registry),
      icon2x: registryPicture,
    }))
    return [billedGroup(t('Реестры контейнеров'), items)]
  },
}
