import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { RedisServiceHttpClient, type ServiceInstance } from '@/service-definitions/microserviceProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'

/** Roubles a day, megabytes. */
const planList = [
  { cost: 2, name: 'start', memory_limit: 128 },
  { cost: 4, name: 'medium', memory_limit: 256 },
  { cost: 9, name: 'maximum', memory_limit: 1024 },
] as const

/** The Redis service beside a hosting account, which may also keep the PHP sessions of its sites. */
export const useRedisStore = defineTopicStore('redis', (topic) => {
  const { customer } = useCustomerStore()
  const info = topic.resource<{ available?: boolean; redis?: ServiceInstance }>({
    empty: () => ({}),
    read: (options) => createServiceClient(RedisServiceHttpClient).get({}, { ...options, clientCacheable: false }),
  })

  return {
    planList,
    isAvailable: computed(() => info.data.available ?? false),
    isCreated: computed(() => info.data.redis !== undefined),
    /** The sessions of all sites are kept there. */
    globalSessionIsEnabled: computed(() => customer.isUsePhpRedisSession()),
    loadInfo: () => info.load(),
  }
})
