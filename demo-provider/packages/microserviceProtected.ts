import { ManageServiceHttpClient, RedisServiceHttpClient } from '@/service-definitions/microserviceProtected.v1'
import { customer } from '../account/customer'
import { implement } from '../server/implement'
import { redisInstance } from '../account/redis'

const types = ['TARANTOOL', 'MEMCACHED', 'SPHINX', 'IMUNIFY', 'SITEMAP', 'SITE_ANALYZER', 'RANK_TRACKER'] as const
const busy = () => ({ error: { code: 'CONTAINER_BUSY' as const } })

export default [
  ...implement(ManageServiceHttpClient, {
    getServices: (_, world) => ({
      service: [{ type: 'REDIS', redis: redisInstance(world) }, ...types.map((type) => ({ type }))],
    }),
  }),
  ...implement(RedisServiceHttpClient, {
    get: (_, world) => ({ available: customer(world).plan.group !== 'free', redis: redisInstance(world) }),
    getCpuStatistic: () => ({}),
    getMemoryStatistic: () => ({}),
    create: busy,
    restart: busy,
    updateRate: busy,
    delete: busy,
  }),
]
