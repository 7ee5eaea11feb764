import { RedisServiceHttpClient } from '@/service-definitions/microserviceProtected.v1'
import { customer } from '../account/customer'
import { implement } from '../server/implement'
import { redisInstance } from '../account/redis'

export default implement(RedisServiceHttpClient, {
  get: (_, world) => ({ available: customer(world).plan.group !== 'free', redis: redisInstance(world) }),
})
