/** Redis, Memcached, Tarantool and Sphinx beside a hosting account. */
import type { InstanceKind, ServiceInstance } from '@/service-definitions/microserviceProtected.v1'
import { worldState, type World } from '../server/world'
import { customer, money } from './customer'

const plan = (rate: string, option_rate: number, memory_limit: number) => ({ rate, option_rate, memory_limit })
const cachePlans = [plan('start', 2, 128), plan('medium', 4, 256), plan('maximum', 9, 1024)]
export const addonPlans = {
  redis: cachePlans,
  memcached: cachePlans,
  tarantool: [plan('start', 4, 1024), plan('medium', 5, 1536), plan('maximum', 7, 2048)],
  sphinx: [plan('300', 2, 300), plan('1000', 4, 1000), plan('5000', 14, 5000)],
}

const running = (kind: InstanceKind): ServiceInstance => ({ status: 'RUNNING', ...addonPlans[kind][0] })

export const addons = worldState<Partial<Record<InstanceKind, ServiceInstance>>>(({ kind }) =>
  kind === 'demo'
    ? {
        redis: running('redis'),
        sphinx: running('sphinx'),
        tarantool: { ...running('tarantool'), admin_password: 'Tar4nt00l!' },
      }
    : {},
)

/** On a dedicated server they cost nothing. */
export const pricedFor = <Plan extends { option_rate: number }>(world: World, plan: Plan): Plan =>
  customer(world).plan.group.startsWith('dedicated') ? { ...plan, option_rate: 0 } : plan

/** Takes the first day of a plan; false when it can't be paid. */
export function payAddon(world: World, cost: number) {
  const { balance, promised } = money(world)
  if (cost && balance + promised < cost) return false
  money(world).balance -= cost
  return true
}

/** For the sessions of sites: starts Redis if need be. */
export function ensureRedis(world: World) {
  if (addons(world).redis) return true
  const redis = pricedFor(world, cachePlans[0]!)
  if (!payAddon(world, redis.option_rate)) return false
  addons(world).redis = { status: 'RUNNING', ...redis }
  return true
}
