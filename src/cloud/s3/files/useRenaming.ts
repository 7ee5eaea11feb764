import { AppError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { showNotification } from '@/uikit/feedback/notifications'
import type { S3ServiceModel } from '../storageModel'
import { refuseTargets, useFileManager } from './fileManager'
import { folderOf, isFolder, type S3ObjectModel } from './objects'
import { aFewAtATime } from './S3FileManagerService'
import type { Folder } from './useFolder'

export interface Progress {
  done: number
  /** Absent until the objects are counted. */
  total?: number
}

const maxObjects = 100

/** Renames belong to the page: they go on, and their result is shown, when their dialog has been closed. */
export function useRenaming(bucket: () => S3ServiceModel, folder: Folder) {
  const manager = useFileManager()
  const { renaming, unfinished, uploads } = folder.activity

  async function moveFolder(from: string, to: string, progress: Progress) {
    const { entries, marker, nextContinuationToken } = await manager.listFiles(
      bucket(),
      from,
      maxObjects,
      undefined,
      '',
    )
    if (nextContinuationToken)
      throw new AppError(t('В папке слишком много файлов для переименования. Сначала удалите файлы.'))
    if (!entries.length && !marker) throw new Error('The folder is gone')
    progress.total = entries.length
    await aFewAtATime(entries, async (entry) => {
      await manager.renameFile(bucket(), entry, to + entry.key.slice(from.length))
      progress.done++
      unfinished.set(from, to)
    })
    if (marker) await manager.renameFile(bucket(), marker, to)
    unfinished.delete(from)
    return { key: to, size: 0 }
  }

  const nameTaken = () =>
    new RefusalError('TAKEN', { TAKEN: { text: t('Такое имя в этой папке уже занято'), field: 'name' } })

  async function move(entry: S3ObjectModel, key: string, progress: Progress) {
    if (unfinished.get(entry.key) !== key && (await manager.exists(bucket(), key))) throw nameTaken()
    return isFolder(entry) ? moveFolder(entry.key, key, progress) : manager.renameFile(bucket(), entry, key)
  }

  async function rename(entry: S3ObjectModel, name: string, progress: Progress) {
    const key = folderOf(entry) + name + (isFolder(entry) ? '/' : '')
    const failure = isFolder(entry) ? t('Не удалось переименовать папку') : t('Не удалось переименовать файл')
    if (renaming.has(key) || uploads.holds(key)) throw nameTaken()
    refuseTargets(uploads, [entry])
    renaming.add(entry.key).add(key)
    try {
      const renamed = await move(entry, key, progress).catch(folder.failedWith(failure))
      folder.remove([entry.key])
      folder.add(renamed)
      showNotification({ type: 'success', message: t('Файл переименован') })
    } finally {
      renaming.delete(entry.key)
      renaming.delete(key)
    }
  }

  const isBusy = ({ key }: S3ObjectModel) => renaming.has(key)
  return { rename, isBusy }
}
