import { idInPayload, useWholeCloudList, type ListWish } from '@/cloud/console'
import { useResource } from '@/core/changes/useResource'
import { currentLocale } from '@/core/text/i18n'
import { matchesSearch } from '@/core/text/search'
import type { Token } from '@/service-definitions/registry.v1'
import { reloadOnChanges } from '../common/contentLists'
import { REGISTRY_TOKEN_ITEMS_PER_PAGE } from '../model/constants'
import { useRegistryStore } from '../model/registryStore'

function arrange(tokens: Token[], { sort, search }: ListWish) {
  const locale = currentLocale()
  const key = sort.key === 'last_used_at' ? sort.key : 'name'
  const sign = sort.order === 'desc' ? -1 : 1
  return tokens
    .filter(({ name }) => matchesSearch(name, search))
    .sort((a, b) => sign * (a[key] ?? '').localeCompare(b[key] ?? '', locale))
}

export function useTokenList(registryId: string) {
  const store = useRegistryStore()
  const tokens = useResource({
    waits: true,
    empty: (): Token[] => [],
    read: (options) => store.listTokens(registryId, options),
    forgetsOnFailure: true,
  })

  const list = useWholeCloudList({
    sort: { key: 'name', order: 'asc' },
    pageSize: REGISTRY_TOKEN_ITEMS_PER_PAGE,
    events: [],
    resource: tokens,
    searchKeys: { name: {} },
    arrange,
  })
  reloadOnChanges(
    list,
    (event) => event.name.startsWith('cloud.registry.token.') && idInPayload(event, 'id') === registryId,
  )
  return { tokens, list }
}
