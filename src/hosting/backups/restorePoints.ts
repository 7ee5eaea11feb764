import type { BackupRestorePoint } from '@/service-definitions/backup.legacy'

/** Every automatic point and the first point of each manual copy, the highest number first. */
export function uniqueRestorePoints(points: BackupRestorePoint[]) {
  const seenTags = new Set<string>()
  return [...points]
    .sort((a, b) => a.backup_id - b.backup_id)
    .filter(({ special_tag: tag }) => !tag || (!seenTags.has(tag) && seenTags.add(tag)))
    .reverse()
}
