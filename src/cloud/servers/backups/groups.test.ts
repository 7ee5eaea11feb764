import { expect, test } from 'vitest'
import type { BackupCopy, Snapshot, VpsInfo } from '@/service-definitions/vps.v1'
import { groupCopies } from './copies/groupCopies'
import { groupSnapshots, groupsToExpand, isOfDeletedServer } from './snapshots/snapshotGroups'

test('copies stand by server, newest first, under the first name that one of them has', () => {
  const copies = [
    { id: '1', vps_id: 'a' },
    { id: '2', vps_id: 'a', vps_name: 'srv', date: '2026-01-01T10:00:00Z' },
    { id: '3' },
  ] as BackupCopy[]
  const groups = groupCopies(copies).map(({ id, name, copies }) => [id, name, copies.map((copy) => copy.id)])
  expect(groups).toEqual([
    ['a', 'srv', ['2', '1']],
    ['', '', ['3']],
  ])
})

test('a server of another page is not taken for a deleted one; of many groups only the busy ones open', () => {
  const servers = Array.from({ length: 19 }, (_, id) => ({ id: `s${id}` }) as VpsInfo)
  const snapshots = [
    { id: '10', vps_id: 's0', vps_exists: true, status: 'CREATING' },
    { id: '9', vps_id: 's0', vps_exists: true },
    { id: '11', vps_id: 'gone', vps_exists: false },
    { id: '12', vps_id: 'elsewhere', vps_exists: true },
  ] as Snapshot[]
  const groups = groupSnapshots(servers, snapshots)
  expect(groups[0].snapshots.map(({ id }) => id)).toEqual(['9', '10'])
  expect(groups.filter(isOfDeletedServer).map(({ id }) => id)).toEqual(['gone'])
  expect(groupsToExpand(groups).map(({ id }) => id)).toEqual(['s0'])
  expect(groupsToExpand(groups.slice(1))).toHaveLength(20)
})
