export { useRedisStore } from './redisStore'
