/** The account's Redis service, which also keeps the sessions of its sites. */
import { customer, money } from './customer'
import { worldState, type World } from '../server/world'

const smallest = { rate: 'start', cost: 2, memory_limit: 128 }

export const redis = worldState(() => ({ isCreated: false }))

/** Starts the service if need be; false when a day of it can't be paid. */
export function ensureRedis(world: World) {
  if (redis(world).isCreated) return true
  const { balance, promised } = money(world)
  if (balance + promised < smallest.cost) return false
  money(world).balance -= smallest.cost
  customer(world).dailyRate += smallest.cost
  redis(world).isCreated = true
  return true
}

export const redisInstance = (world: World) =>
  redis(world).isCreated
    ? { status: 'RUNNING' as const, rate: smallest.rate, memory_limit: smallest.memory_limit }
    : undefined
