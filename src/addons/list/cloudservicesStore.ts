import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { ManageServiceHttpClient, type Service } from '@/service-definitions/microserviceProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { cloudserviceTypes, type CloudserviceType } from './cloudserviceTypes'

export interface CloudserviceListItem {
  available: boolean
  type?: CloudserviceType
  /** In lower case. */
  status?: string
}

function toListItem({ type, available, redis, memcached, tarantool, sphinx, imunify }: Service): CloudserviceListItem {
  const status = [redis, memcached, tarantool, sphinx, imunify?.check_status].find((own) => own?.status)?.status
  return {
    available: Boolean(available),
    type: cloudserviceTypes.find((word) => word.toUpperCase().replace('-', '_') === type),
    ...(status && { status: String(status).toLowerCase() }),
  }
}

export const useCloudservicesStore = defineTopicStore('cloudservices', (topic) => {
  const services = topic.resource({
    empty: (): CloudserviceListItem[] => [],
    async read(options) {
      const { service = [] } = await createServiceClient(ManageServiceHttpClient).getServices({}, options)
      return service.map(toListItem)
    },
  })
  return { services, cloudservicesList: computed(() => services.data), loadCloudservices: () => services.load() }
})
