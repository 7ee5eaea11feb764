/*
 * Tells the common service page how to find a server and which events concern it.
 */
import { getVpsIdFromLiveEvent, useServicePage, type CloudEvents } from '@/cloud/console'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'
import { useFastInstallStore } from './page/fastInstallStore'
import { useVpsStore } from './vpsStore'

export const serverEvents: CloudEvents = { busTopic: 'vps', livePrefix: 'vps.', idOf: getVpsIdFromLiveEvent }

/** The server that the address names, for `CloudServiceFrame`. */
export function useServerPage() {
  const service = createServiceClient(ManageServiceHttpClient)
  const vpsStore = useVpsStore()
  const fastInstall = useFastInstallStore()
  return useServicePage({
    // The order matters: placeholders are looked up without a request, then the back end is asked,
    // and `findOrdered` comes last and for a slug only. A failed request ends the search with its
    // error, since `??` passes on only null and undefined.
    find: async (key, value, options) =>
      vpsStore.fakeVpsList.find((placeholder) => placeholder[key] === value) ??
      (await service.getList({ filter: equals(key, value) }, options)).vps?.[0] ??
      (key === 'slug' ? fastInstall.findOrdered(value, options) : undefined),
    events: serverEvents,
  })
}
