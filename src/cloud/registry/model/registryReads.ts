import { isRefusal } from '@/core/errors/refusals'
import type { PageRequest } from '@/service-definitions/registry.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { REGISTRY_LIST_LIMIT, REGISTRY_TOKEN_LIST_LIMIT } from './constants'
import { resultOf, type RegistryApi } from './registryApi'

async function readWhole<Item>(limit: number, read: (page: PageRequest) => Promise<[items?: Item[], total?: string]>) {
  const all: Item[] = []
  for (;;) {
    const [items = [], total] = await read({ offset: String(all.length), limit: String(limit) })
    all.push(...items)
    if (items.length < limit || !(all.length < Number(total))) return all
  }
}

/** These only ask. What belongs to one registry is kept by its page, so that no late reply can reach another's. */
export const registryReads = (api: RegistryApi) => ({
  /** Nothing for one that doesn't exist. */
  async getRegistry(registry_id: string, options?: RequestOptions) {
    try {
      const registry = resultOf((await api.registry.getRegistry({ registry_id }, options)).registry)
      return registry.id === registry_id ? registry : undefined
    } catch (error) {
      if (!isRefusal(error, 'REGISTRY_NOT_FOUND')) throw error
    }
  },

  listRegistries: (options?: RequestOptions) =>
    readWhole(REGISTRY_LIST_LIMIT, async (page) => {
      const { registry, total } = resultOf((await api.registry.listRegistries(page, options)).registry_list)
      return [registry, total]
    }),

  listTokens: (registry_id: string, options?: RequestOptions) =>
    readWhole(REGISTRY_TOKEN_LIST_LIMIT, async (page) => {
      const { token, total } = resultOf((await api.token.listTokens({ registry_id, ...page }, options)).token_list)
      return [token, total]
    }),

  async listRepositories(registry_id: string, page: PageRequest, options?: RequestOptions) {
    const { repository_list } = await api.repository.listRepositories({ registry_id, ...page }, options)
    const { repository = [], total } = resultOf(repository_list)
    return { items: repository, totalCount: Number(total) || 0 }
  },

  async listTags(registry_id: string, repository: string, page: PageRequest, options?: RequestOptions) {
    const { tag_list } = await api.repository.listTags({ registry_id, repository, ...page }, options)
    const { tag = [], total } = resultOf(tag_list)
    return { items: tag, totalCount: Number(total) || 0 }
  },

  getStatistic: async (registry_id: string, period: string, options?: RequestOptions) =>
    resultOf((await api.statistic.getStatistic({ registry_id, period }, options)).usage_history),
})
