import type { BackupManualCopy, BackupRestorePoint } from '@/service-definitions/backup.legacy'

/** Every automatic point and the first point of each manual copy, the highest number first. */
export function uniqueRestorePoints(points: BackupRestorePoint[]) {
  const seenTags = new Set<string>()
  return [...points]
    .sort((a, b) => a.backup_id - b.backup_id)
    .filter(({ special_tag: tag }) => !tag || (!seenTags.has(tag) && seenTags.add(tag)))
    .reverse()
}

/** The two halves of a copy; also the tabs that show them. */
export enum Half {
  Files,
  Databases,
}

/** In the place of a point's number: the account as it is now. It can be exported, but nothing is restored from it. */
export const CURRENT_STATE = 0

/** A point's number as requests carry it. */
export const toBackupId = (id: number | string | undefined) => String(Number(id) || '')

export interface RestorePointOption {
  id: number
  label: string
  data?: { comment: string; date: string }
}

export const toOption = ({ backup_id, comment = '', date }: BackupRestorePoint) => ({
  id: backup_id,
  label: comment || date,
  data: { comment, date },
})

/** "yyyyMMddHHmm" as a number; 0 for what is no date, so that it comes last. */
const timeOrder = ({ date }: BackupRestorePoint) =>
  Number(date?.replace(/^(\d\d)\.(\d\d)\.(\d{4}) (\d\d):(\d\d)$/, '$3$2$1$4$5')) || 0

/** The automatic points, the newest first. */
export const automaticOptions = (points: BackupRestorePoint[]): RestorePointOption[] =>
  points
    .filter(({ special_tag }) => !special_tag)
    .sort((a, b) => timeOrder(b) - timeOrder(a) || b.backup_id - a.backup_id)
    .map(toOption)

/** The other half's point of the same copy: same tag, same day. */
export const findPair = (point: BackupRestorePoint, others: BackupRestorePoint[]) =>
  others.find(
    ({ special_tag, date }) =>
      (special_tag || '') === (point.special_tag || '') && date.slice(0, 10) === point.date.slice(0, 10),
  )

export const isBeingMade = ({ status }: BackupManualCopy) => status !== 'created'
