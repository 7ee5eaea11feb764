import { computed } from 'vue'
import { settings } from '@/config'
import { createServiceClient } from '@/core/transport/clients'
import {
  MemcachedServiceHttpClient,
  TarantoolServiceHttpClient,
  type RedisServiceHttpClient,
  type ServiceInstance,
} from '@/service-definitions/microserviceProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { createInstance, type ServicePlan } from '../instance/createInstance'

const { prices } = settings
/** The plans of Redis and of Memcached. */
export const cachePlans: ServicePlan[] = [
  { name: 'start', cost: prices.redis[0], memory_limit: 128 },
  { name: 'medium', cost: prices.redis[1], memory_limit: 256 },
  { name: 'maximum', cost: prices.redis[2], memory_limit: 1024 },
]
const tarantoolPlans: ServicePlan[] = [
  { name: 'start', cost: prices.tarantool[0], memory_limit: 1024 },
  { name: 'medium', cost: prices.tarantool[1], memory_limit: 1536 },
  { name: 'maximum', cost: prices.tarantool[2], memory_limit: 2048 },
]

export const keyValueCalls = (
  service: RedisServiceHttpClient | MemcachedServiceHttpClient | TarantoolServiceHttpClient,
) => ({
  service,
  planNameOf: ({ rate }: ServiceInstance) => rate ?? '',
  create: (rate: string, admin_password?: string) => service.create({ rate, admin_password }),
  changePlan: (rate: string) => service.updateRate({ rate }),
})

export const useMemcachedStore = defineTopicStore('memcached', (topic) =>
  createInstance(topic, {
    kind: 'memcached',
    planList: cachePlans,
    ...keyValueCalls(createServiceClient(MemcachedServiceHttpClient)),
  }),
)

export const useTarantoolStore = defineTopicStore('tarantool', (topic) => {
  const tarantool = createInstance(topic, {
    kind: 'tarantool',
    planList: tarantoolPlans,
    ...keyValueCalls(createServiceClient(TarantoolServiceHttpClient)),
  })
  return { ...tarantool, adminPassword: computed(() => tarantool.instance.value?.admin_password ?? '') }
})
