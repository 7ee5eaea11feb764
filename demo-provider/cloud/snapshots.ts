import type { Restore, Snapshot, VpsInfo } from '@/service-definitions/vps.v1'
import { nextId, worldState, type World } from '../server/world'
import { daysAgo, pricesOf } from './account'
import { servers } from './servers'
import { findSoftware } from './software'

const priceOfGigabyte = 3

export function snapshotPrices({ configuration }: VpsInfo) {
  const size = (configuration?.disk_size ?? 0) / 1024
  return { size, price_month_gb: priceOfGigabyte, ...pricesOf(size * priceOfGigabyte) }
}

export const newSnapshot = (server: VpsInfo, description: string, age = 0): Snapshot => ({
  id: String(nextId()),
  vps_id: server.id,
  vps_name: server.display_name,
  vps_exists: true,
  description,
  status: age ? 'DONE' : 'CREATING',
  date_create: daysAgo(age),
  region: server.region,
  configuration: { cpu_count: 1, memory: 1024, disk_size: server.configuration?.disk_size },
  price_day: snapshotPrices(server).price_day,
  installed_software: findSoftware(server.software?.id),
})

export const snapshots = worldState((world) =>
  servers(world)
    .filter(({ hostname }) => hostname === 'crimson-heron' || hostname === 'blog')
    .map((server, index) => newSnapshot(server, 'Перед обновлением', 3 + index)),
)
export const findSnapshot = (world: World, id: unknown) => snapshots(world).find((snapshot) => snapshot.id === id)

export const snapshotRestores = worldState((): Restore[] => [])
