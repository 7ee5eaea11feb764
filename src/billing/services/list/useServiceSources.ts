import { computed, reactive, ref, watch } from 'vue'
import { loadCloudProducts, type BilledGroup } from '@/cloud/console'
import { useCloudBackupStore, useLiveVpsList, useVpsImageStore, useVpsListStore } from '@/cloud/servers'
import { ifSoon } from '@/core/async/ifSoon'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { currentLocale } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import { useBackupStore } from '@/hosting/backups'
import { CloudServiceHttpClient, type Service } from '@/service-definitions/cloud.v1'
import type { Owners } from './serviceGroups'

/** In ms. What is billed can stand there without its names and links, which follow. */
const patience = 3_000

/** What the services list needs of other sections. A source that fails counts as empty: the rest is shown all the same. */
export function useServiceSources() {
  const backupStore = useBackupStore()
  const snapshotStore = useCloudBackupStore()
  const vpsListStore = useVpsListStore()
  const imageStore = useVpsImageStore()

  const loadServers = useLiveVpsList()
  const cloudServices = useResource({
    waits: true,
    empty: (): Service[] => [],
    read: async (options) => (await createServiceClient(CloudServiceHttpClient).getList({}, options)).service ?? [],
  })
  const productGroups = useResource({
    waits: true,
    empty: () => ({ groups: [] as BilledGroup[], isPartial: false }),
    async read(options) {
      const products = await loadCloudProducts()
      const services = ifSoon(cloudServices.ensure(), patience).then((all) => all ?? [])
      const loads = products.map(
        (product) => product.loadBilledGroups?.({ ...options, ...spareOptions() }, services) ?? [],
      )
      const ends = await Promise.allSettled(loads)
      return {
        groups: ends.flatMap((load) => (load.status === 'fulfilled' ? load.value : [])),
        isPartial: ends.some(({ status }) => status === 'rejected'),
      }
    },
  })

  const hasServers = ref(false)
  const names = [
    loadServers().then(() => (hasServers.value = true)),
    cloudServices.load(),
    imageStore.loadImages(),
    snapshotStore.loadSnapshots(),
    backupStore.getBackupOnDemandList(),
  ]
  const loads = [productGroups.load(), ...names.map((load) => ifSoon<unknown>(load, patience))]
  const opening = useResource({
    read: () => Promise.all(loads.map((load) => load.catch(GlobalErrorHandler.handleIfThrowable))),
  })

  watch(currentLocale, productGroups.refresh) // products word their groups as they load them

  const owners = computed((): Owners => ({
    servers: hasServers.value || vpsListStore.vpsList.length ? vpsListStore.vpsList : undefined,
    cloudServices: cloudServices.data,
    snapshots: snapshotStore.snapshots,
    images: imageStore.imagesCollection,
    backups: backupStore.backupOnDemandList,
  }))
  return reactive({
    isLoading: computed(() => opening.isLoading),
    owners,
    productGroups: computed(() => productGroups.data.groups),
    /** A product did not tell what it costs. */
    isPartial: computed(() => productGroups.hasFailed || productGroups.data.isPartial),
    retry: () => productGroups.refresh(),
  })
}
