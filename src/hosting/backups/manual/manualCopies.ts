import { settings } from '@/config'
import { formatDate } from '@/core/text/dates'
import type { BackupManualCopy, BackupRestorePoint } from '@/service-definitions/backup.legacy'
import { toOption } from '../restorePoints'

/** Roubles, for every copy but the first. */
export const MANUAL_BACKUP_DAILY_PRICE = settings.prices.manualCopy

export function toManualCopyView(copy: BackupManualCopy) {
  const dateBackupPretty = formatDate(copy.date_backup, 'dd.MM.yyyy HH:mm')
  return {
    ...copy,
    dateBackupPretty,
    /** Comments may be alike, so the date stands behind them. */
    name: [copy.comment, dateBackupPretty].filter(Boolean).join(', '),
    /** The point that stands for the copy; 0 while it has none. */
    firstCopy: copy.copies?.length ? Math.min(...copy.copies) : 0,
  }
}
export type ManualCopyView = ReturnType<typeof toManualCopyView>

export interface ManualOption {
  id?: number
  label: string
  data?: { comment: string; date: string; price: number }
  /** Stands for the copy that is being made. */
  isCreatingOption?: boolean
}

export const manualOptions = (points: BackupRestorePoint[], copies: ManualCopyView[]) =>
  points.flatMap((point): ManualOption[] => {
    const copy = point.special_tag && copies.find(({ firstCopy }) => firstCopy === point.backup_id)
    if (!copy) return []
    const option = toOption(point)
    return [{ ...option, data: { ...option.data, price: copy.cost ?? 0 } }]
  })
