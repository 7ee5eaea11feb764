import { generateUuid } from '@/core/uuid'
import type { BackupFileItem, BackupFileListing } from '@/service-definitions/backup.legacy'

export interface BackupDatabaseRow {
  id: string
  name: string
  /** The copy whose listing has brought the row: what is restored is what was shown. */
  backup_id: BackupFileListing['backup_id']
}

export interface BackupFileRow extends BackupDatabaseRow, Omit<BackupFileItem, 'name'> {
  isDir: boolean
  fullPath: string
  /** The row that leads to the directory above. */
  isRootDir: boolean
  extPretty: string
  mtimePretty: string
  mtimeSortBy: number
  base_path: string
}

/** What a dialog works on: the databases if there are any, else the files. */
export interface BackupSelection {
  files?: BackupFileRow[]
  databases?: BackupDatabaseRow[]
}

function fullPathOf(directory: string, name: string) {
  const base = directory.replace(/\/$/, '')
  if (name === '..') return base.replace(/\/?[^/]*$/, '') || '/'
  return name === '.' ? base : `${base}/${name}`
}

export const toFileRows = ({ path: base_path = '', backup_id, items }: BackupFileListing) =>
  (items ?? []).map((item): BackupFileRow => {
    const [name, ext, isDir] = [item.name ?? '', item.ext ?? '', Boolean(item.is_dir)]
    return {
      ...item,
      id: generateUuid(),
      name,
      path: item.path ?? '',
      ext,
      isDir,
      fullPath: fullPathOf(base_path, name),
      isRootDir: name === '..',
      extPretty: isDir ? '_dir' : ext,
      mtimePretty: isDir ? '' : (item.mtime_str ?? '').slice(0, 16),
      mtimeSortBy: isDir ? 0 : (item.mtime ?? 0),
      backup_id,
      base_path,
    }
  })

/** The others stand for the directory itself or for its parent: ticked, they would restore far more than is shown. */
export const isEntry = ({ name }: BackupFileRow) => !['', '.', '..'].includes(name)
