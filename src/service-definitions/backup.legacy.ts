/** The backups of the hosting account. `backup_id` of a point is its number as text; the empty text is the present state. */
import { aboutMoney, asRead, defineService, panel, repeatable, type Empty } from './defineService'

export interface BackupRestorePoint {
  backup_id: number
  /** Empty for automatic copies. The points of one manual copy share theirs. */
  special_tag?: string
  /** "dd.MM.yyyy HH:mm" */
  date: string
  comment?: string
}

export interface BackupManualCopy {
  id: number
  /** "created"; with any other it is still being made. */
  status: string
  date_create?: string
  /** "0000-00-00 00:00:00" while none has been made. */
  date_backup?: string
  comment?: string
  /** The restore points that belong to it. */
  copies?: number[]
  /** Roubles a day. */
  cost?: number
}

export interface BackupJob {
  id: number
  status: 'success' | 'pending' | 'dump_complete' | 'error' | 'canceled' | 'delayed'
  operation: 'download' | 'restore'
  type: 'download_file' | 'download_mysql' | 'restore_file' | 'restore_mysql'
  /** "not_enough_space" */
  error_code?: string
  /** The archive is fetched through a link, not put on the account. */
  is_inline?: boolean
  /** What stands behind "/backup/download/". */
  download_link?: string
  date_create?: string
  /** Of the restore point. */
  date_restore?: string
  date_finish?: string
  result_file?: string
  /** Paths or names of databases. */
  target_list?: string[]
}

export interface BackupFileItem {
  /** ".." is the way up, "." the directory itself. */
  name?: string
  path?: string
  is_dir?: boolean
  ext?: string
  mtime?: number
  mtime_str?: string
}
export interface BackupFileListing {
  path?: string
  backup_id?: number | string
  items?: BackupFileItem[]
}

/** Where an archive goes: behind a link that lives 48 hours, or into the root of the account. */
export type BackupExportMode = 'browser' | 'account'

/** `code` of a refused restore: some of what was chosen is being restored already. */
export const ALREADY_RESTORING = 'already_in_restore'
/** `error_code` of a refused manual copy: another is still being made. */
export const ORDER_ALREADY_PROCESSING = 'order_already_processing'

type Point = { backup_id: string }
type Files = Point & { paths: string[] }
type Bases = Point & { bases: string[] }
type Export = { inline_param: BackupExportMode }
/** `status` false is a refusal; any other reply an acceptance. */
export type RestoreReply = { status?: boolean; code?: string | number } | undefined

const read = asRead.defaults

export class LegacyBackupClient extends defineService('legacy.LegacyBackupClient', {
  getDates: panel<Empty, { dates?: { file?: BackupRestorePoint[]; mysql?: BackupRestorePoint[] } }>(
    'backup',
    'get_dates',
    read,
  ),
  getFileList: panel<Point & { path: string }, { file_list?: BackupFileListing }>('backup', 'get_file_list', read),
  getDbList: panel<Point, { db_list?: { backup_id?: number | string; items?: string[] } }>(
    'backup',
    'get_db_list',
    read,
  ),
  getBackupHistory: panel<Empty, BackupJob[]>('backup', 'get_backup_history', read),
  dumpBackupFile: panel<Files & Export, unknown>('backup', 'dump_backup_file'),
  restoreBackupFile: panel<Files, RestoreReply>('backup', 'restore_backup_file'),
  dumpBackupBase: panel<Bases & Export, unknown>('backup', 'dump_backup_base'),
  restoreBackupBase: panel<Bases, RestoreReply>('backup', 'restore_backup_base'),
  /** The newest is last. The first one is free, so the list tells a price too. */
  getBackupManualList: panel<Empty, BackupManualCopy[]>('backup', 'get_backup_manual_list', {
    ...read,
    ...aboutMoney.defaults,
  }),
  getBackupManualCreate: panel<{ comment: string }, { backup_info?: { error_code?: string | number } } | undefined>(
    'backup',
    'get_backup_manual_create',
  ),
  /** Here and below `backup_id` is the `id` of a manual copy. */
  getBackupManualRecreate: panel<{ backup_id: number }, unknown>('backup', 'get_backup_manual_recreate'),
  getBackupManualRemove: panel<{ backup_id: number }, unknown>(
    'backup',
    'get_backup_manual_remove',
    repeatable.defaults,
  ),
}) {}
