import { onScopeDispose, watch } from 'vue'
import { serverChanges } from '@/cloud/console'
import { createResource } from '@/core/async/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { useEmitter } from '@/shell/emitter'
import { useVpsStore } from './vpsStore'

/** Keeps the store's `vpsList` true while a page that names servers is open. Gives the first load. */
export function useLiveVpsList() {
  const vpsStore = useVpsStore()
  const servers = createResource({
    empty: (): VpsInfo[] => [],
    read: async (options) =>
      (await createServiceClient(ManageServiceHttpClient).getList({}, { ...options, timeout: false })).vps ?? [],
  })
  watch(
    () => servers.data,
    (all) => servers.isLoaded && (vpsStore.vpsList = all),
  )
  onScopeDispose(servers.reset)

  useEmitter().on(({ name }) => {
    if (!serverChanges.includes(name)) return
    // The customer's first server finds nothing loaded yet.
    if (servers.isLoaded || servers.isFetching) void servers.refresh()
    else servers.load().catch(GlobalErrorHandler.handleIfThrowable)
  })

  return () => servers.load()
}
