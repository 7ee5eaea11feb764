import { useCloudList, useRegionStore, type ListWish } from '@/cloud/console'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { allOf, anyOf, contains, equals, oneOf } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient, type Region } from '@/service-definitions/vps.v1'
import { useEmitter } from '@/shell/emitter'
import { serverEvents } from '../useServerPage'
import { useVpsStore } from '../vpsStore'

/** The search looks at names, addresses and the regions' short names. */
export function serverFilter({ search, regions }: Pick<ListWish, 'search' | 'regions'>, known: Region[]) {
  const chosen = oneOf('region.id', regions)
  if (!search) return chosen
  const named = known.filter(({ short_name }) => short_name?.toLowerCase().includes(search.toLowerCase()))
  const inNamed = named.map(({ id }) => equals('region.id', id))
  const address = search.replace(/::1$/, '::') // the panel shows a server's first IPv6 address, the list has its subnet
  return allOf(anyOf(contains('display_name', search), contains('ip', address), ...inNamed), chosen)
}

export function useServerList() {
  const service = createServiceClient(ManageServiceHttpClient)
  const { regions } = useRegionStore()
  const vpsStore = useVpsStore()

  const list = useCloudList({
    viewId: 'cloud_servers_list_view',
    sort: { key: 'date_create', order: 'desc' },
    events: serverEvents,
    async read({ offset, limit, sort, ...wish }, options) {
      if (wish.search) await regions.ensure().catch(GlobalErrorHandler.handleIfThrowable)
      const filter = serverFilter(wish, regions.data)
      const request = { offset, limit, filter, sort: `${sort.key} ${sort.order}` }
      const { vps = [], total_count } = await service.getList(request, options)
      // A server may be listed before its order has been answered.
      const awaited = vpsStore.fakeVpsList.filter(
        ({ display_name }) => !offset && !filter && !vps.some((server) => server.display_name === display_name),
      )
      return { items: [...awaited, ...vps], totalCount: Number(total_count) || awaited.length }
    },
  })
  // The newest server stands first.
  useEmitter().on(({ name }) => name === 'vps.create' && (list.choices.page = 1))
  return list
}
