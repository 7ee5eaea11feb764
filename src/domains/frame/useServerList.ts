import { onScopeDispose, watch } from 'vue'
import { useVpsStore } from '@/cloud/provisioning'
import { createResource } from '@/core/async/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient, type VpsInfo } from '@/service-definitions/vps.v1'
import { useCustomerStore } from '@/session/customer'
import { useEmitter } from '@/shell/emitter'

const serverEvents = [
  'vps.create',
  'vps.start',
  'vps.stop',
  'vps.block',
  'vps.reinstall',
  'vps.info.update',
  'vps.password.change',
  'vps.migration.complete',
  'vps.configuration.change',
  'vps.remove',
]

/** Keeps `vpsList` true while the section is open: a domain can be pointed at a server. Gives the first load. */
export function useServerList() {
  const vpsStore = useVpsStore()
  const { customer } = useCustomerStore()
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
    if (!serverEvents.includes(name)) return
    // The customer's first server finds nothing loaded yet.
    if (servers.isLoaded || servers.isFetching) void servers.refresh()
    else servers.load().catch(GlobalErrorHandler.handleIfThrowable)
  })

  return async () => (customer.isVpsCreated() ? servers.load() : [])
}
