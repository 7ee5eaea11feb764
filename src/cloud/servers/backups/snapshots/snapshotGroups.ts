import type { Snapshot, VpsInfo } from '@/service-definitions/vps.v1'
import type { VpsSnapshots } from '../backupStore'

/** A group for each of the servers, and one for each other server that a snapshot names. Oldest snapshots first. */
export function groupSnapshots(servers: readonly VpsInfo[], snapshots: readonly Snapshot[]) {
  const groups = new Map<string, VpsSnapshots>()
  for (const vps of servers) if (vps.id) groups.set(vps.id, { id: vps.id, is_fake: false, snapshots: [], vps })
  for (const snapshot of [...snapshots].sort((a, b) => Number(a.id) - Number(b.id))) {
    const { vps_id: id, vps_name: display_name, installed_software: software } = snapshot
    if (!id) continue
    if (!groups.has(id)) groups.set(id, { id, is_fake: true, snapshots: [], vps: { id, display_name, software } })
    groups.get(id)!.snapshots.push(snapshot)
  }
  return [...groups.values()]
}

/** A reply may leave out `vps_exists: false`. Read as "exists", it would hide a snapshot that is billed. */
export const isOfDeletedServer = ({ is_fake, snapshots }: VpsSnapshots) =>
  is_fake && snapshots.some(({ vps_exists }) => !vps_exists)

const mostExpanded = 20

/** The groups that start unfolded: all of a few, but of many only those with a snapshot at work. */
export const groupsToExpand = (groups: VpsSnapshots[]) =>
  groups.filter(
    ({ snapshots }) =>
      groups.length <= mostExpanded || snapshots.some(({ status }) => status === 'CREATING' || status === 'RESTORING'),
  )

export const canTakeSnapshot = ({ is_fake, vps, snapshots }: VpsSnapshots) =>
  !is_fake &&
  !vps.archived &&
  !vps.restoring &&
  (vps.status === 'RUNNING' || vps.status === 'STOPPED') &&
  !snapshots.some(({ status }) => status === 'CREATING')
