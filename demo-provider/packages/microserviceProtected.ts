/*
 * Lists the extra services of an account and wires Redis, Memcached and Tarantool to one shared
 * set of handlers. The handlers are made by addonHandlers from the add-on's key, and the list
 * reads the same add-on records.
 */
import {
  ManageServiceHttpClient,
  MemcachedServiceHttpClient,
  RedisServiceHttpClient,
  TarantoolServiceHttpClient,
  type Service,
} from '@/service-definitions/microserviceProtected.v1'
import { addonHandlers, hasAddons } from '../account/addonHandlers'
import { addons } from '../account/addons'
import { customer } from '../account/customer'
import { hosting } from '../account/hosting'
import { implement } from '../server/implement'
import type { World } from '../server/world'

function services(world: World): Service[] {
  const { redis, memcached, tarantool, sphinx } = addons(world)
  // One answer decides availability for the first five entries; the last three are available
  // regardless.
  const available = hasAddons(world)
  return [
    { type: 'REDIS', available, redis },
    { type: 'MEMCACHED', available, memcached },
    { type: 'TARANTOOL', available, tarantool },
    { type: 'SPHINX', available, sphinx },
    { type: 'IMUNIFY', available },
    ...(['SITEMAP', 'SITE_ANALYZER', 'RANK_TRACKER'] as const).map((type) => ({ type, available: true })),
  ]
}

/**
 * Passed to the Redis handlers alone. It clears the account's flag and the one on each domain,
 * because either left set would still name Redis as the session store.
 */
function keepSessionsInFiles(world: World) {
  customer(world).isPhpRedisSession = false
  for (const domain of hosting(world).domains) domain.isRedisSession = false
}

export default [
  ...implement(ManageServiceHttpClient, { getServices: (_, world) => ({ service: services(world) }) }),
  ...implement(RedisServiceHttpClient, addonHandlers('redis', keepSessionsInFiles)),
  ...implement(MemcachedServiceHttpClient, addonHandlers('memcached')),
  ...implement(TarantoolServiceHttpClient, addonHandlers('tarantool')),
]
