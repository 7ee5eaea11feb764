/*
 * Makes snapshots of servers, prices them by disk size and fills a world with examples in several
 * states, among them one whose server is gone. The examples are built from the world's servers,
 * found by host name, and the one finished restore is built from the first snapshot. A world
 * without servers thus gets neither.
 */
import { randomUUID } from 'node:crypto'
import type { Restore, Snapshot, VpsInfo } from '@/service-definitions/vps.v1'
import { daysAgo } from '../server/dates'
import { nextId, worldState, type World } from '../server/world'
import { pricesOf } from './account'
import { servers } from './servers'
import { findSoftware } from './software'

const priceOfGigabyte = 3

export function snapshotPrices({ configuration }: VpsInfo) {
  // From megabytes to gigabytes: a disk of 30720 has size 30, and pricesOf is given 90.
  const size = (configuration?.disk_size ?? 0) / 1024
  return { size, price_month_gb: priceOfGigabyte, ...pricesOf(size * priceOfGigabyte) }
}

/**
 * Without an age the snapshot is still CREATING. The configuration is the least that a server made
 * from it needs: one processor and 1024 of memory, but the whole disk, however little was used.
 */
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

export const snapshots = worldState((world): Snapshot[] => {
  // The facts come last, so they replace the status that follows from the age.
  const of = (host: string, description: string, age: number, facts: Partial<Snapshot> = {}) =>
    servers(world)
      .filter(({ hostname }) => hostname === host)
      .map((server) => ({ ...newSnapshot(server, description, age), ...facts }))
  // Laid over a snapshot of shop-api, which lends its region, disk size and software.
  const deletedServer = { vps_id: randomUUID(), vps_name: 'old-shop', vps_exists: false }
  return [
    ...of('crimson-heron', 'Перед обновлением', 3),
    ...of('blog', 'Перед обновлением', 4),
    ...of('panel', 'С лицензией', 6),
    ...of('stopped', 'Snapshot-1', 50, { status: 'DELETED' }),
    ...of('exporting', 'Snapshot-1', 0.01, { status: 'CREATING' }),
    ...of('restoring', 'Snapshot-1', 8, { status: 'RESTORING' }),
    ...of('shop-api', 'Последний день', 60, deletedServer),
  ]
})
export const findSnapshot = (world: World, id: unknown) => snapshots(world).find((snapshot) => snapshot.id === id)

export const snapshotRestores = worldState((world) =>
  snapshots(world)
    .slice(0, 1)
    .map((snapshot): Restore => {
      const { vps_id, vps_name } = snapshot
      // Lasted 0.01 of a day, about 14 minutes.
      const dates = { date_create: daysAgo(2), date_complete: daysAgo(1.99) }
      return { id: String(nextId()), vps_id, vps_name, snapshot, status: 'COMPLETED', ...dates }
    }),
)
