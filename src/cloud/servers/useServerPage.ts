import { getVpsIdFromLiveEvent, useServicePage, type CloudEvents } from '@/cloud/console'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient } from '@/service-definitions/vps.v1'

export const serverEvents: CloudEvents = { busTopic: 'vps', livePrefix: 'vps.', idOf: getVpsIdFromLiveEvent }

/** The server that the address names, for `CloudServiceFrame`. */
export function useServerPage() {
  const service = createServiceClient(ManageServiceHttpClient)
  return useServicePage({
    find: async (key, value, options) => (await service.getList({ filter: equals(key, value) }, options)).vps?.[0],
    events: serverEvents,
  })
}
