import { RedisServiceHttpClient } from '@/service-definitions/microserviceProtected.v1'
import { customer } from '../customer'
import { implement } from '../implement'
import { redisInstance } from '../redis'

export default implement(RedisServiceHttpClient, {
  get: (_, world) => ({ available: customer(world).plan.group !== 'free', redis: redisInstance(world) }),
})
