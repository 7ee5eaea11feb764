import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type Service, type ServiceType } from '@/service-definitions/cloud.v1'
import { cloudServiceEvents } from './useCloudChanges'
import { useServicePage } from './useServicePage'

/** `useServicePage` for databases, storages, CDN resources and drives. A service of another kind is not found. */
export const useCloudServicePage = (
  kind: readonly ServiceType[] | ((service: Service) => boolean),
  { reloadsSilently = false } = {},
) =>
  useServicePage({
    events: cloudServiceEvents,
    reloadsSilently,
    async find(key, value, options) {
      // Not limited to one: a service of another kind may bear the same slug.
      const request = { filter: equals(key, value) }
      const { service = [] } = await createServiceClient(CloudServiceHttpClient).getList(request, options)
      return service.find((found) => (typeof kind === 'function' ? kind(found) : kind.includes(found.type)))
    },
  })
