import { readWhole } from '@/cloud/console'
import { accept, isRefusal } from '@/core/errors/refusals'
import type { PageRequest } from '@/service-definitions/registry.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { REGISTRY_LIST_LIMIT, REGISTRY_TOKEN_LIST_LIMIT } from './constants'
import { unexplained, type RegistryApi } from './registryApi'

const asText = ({ offset, limit }: { offset: number; limit: number }) => ({
  offset: String(offset),
  limit: String(limit),
})

/** Requests that keep nothing: each registry's page holds its own data, so that no late reply reaches another's. */
export const registryReads = (api: RegistryApi) => ({
  /** Answers with nothing for a registry that doesn't exist. */
  async getRegistry(registry_id: string, options?: RequestOptions) {
    try {
      const registry = await accept(api.registry.getRegistry({ registry_id }, options), 'registry', unexplained)
      return registry.id === registry_id ? registry : undefined
    } catch (error) {
      if (!isRefusal(error, 'REGISTRY_NOT_FOUND')) throw error
    }
  },

  listRegistries: (options?: RequestOptions) =>
    readWhole(async (page) => {
      const request = api.registry.listRegistries(asText(page), options)
      const { registry, total } = await accept(request, 'registry_list', unexplained)
      return { items: registry ?? [], totalCount: Number(total) || 0 }
    }, REGISTRY_LIST_LIMIT),

  listTokens: (registry_id: string, options?: RequestOptions) =>
    readWhole(async (page) => {
      const request = api.token.listTokens({ registry_id, ...asText(page) }, options)
      const { token, total } = await accept(request, 'token_list', unexplained)
      return { items: token ?? [], totalCount: Number(total) || 0 }
    }, REGISTRY_TOKEN_LIST_LIMIT),

  async listRepositories(registry_id: string, page: PageRequest, options?: RequestOptions) {
    const request = api.repository.listRepositories({ registry_id, ...page }, options)
    const { repository, total } = await accept(request, 'repository_list', unexplained)
    return { items: repository ?? [], totalCount: Number(total) || 0 }
  },

  async listTags(registry_id: string, repository: string, page: PageRequest, options?: RequestOptions) {
    const request = api.repository.listTags({ registry_id, repository, ...page }, options)
    const { tag, total } = await accept(request, 'tag_list', unexplained)
    return { items: tag ?? [], totalCount: Number(total) || 0 }
  },

  getStatistic: (registry_id: string, period: string, options?: RequestOptions) =>
    accept(api.statistic.getStatistic({ registry_id, period }, options), 'usage_history', unexplained),
})
