import type { BackupCopy } from '@/service-definitions/vps.v1'
import { timeOf } from '../../formatTime'

export interface ServerCopies {
  id: string
  name: string
  /** Newest first. */
  copies: BackupCopy[]
}

export function groupCopies(all: readonly BackupCopy[]) {
  const groups = new Map<string, ServerCopies>()
  for (const copy of all) {
    const id = copy.vps_id ?? ''
    const group = groups.get(id) ?? { id, name: '', copies: [] }
    group.name ||= copy.vps_name ?? ''
    group.copies.push(copy)
    groups.set(id, group)
  }
  for (const { copies } of groups.values()) copies.sort((a, b) => timeOf(b.date) - timeOf(a.date))
  return [...groups.values()]
}
