import { t } from '@/core/text/i18n'
import { saveBlob } from '@/uikit/browser/downloads'
import { showNotification } from '@/uikit/feedback/notifications'
import type { S3ServiceModel } from '../storageModel'
import { toldAs, useFileManager } from './fileManager'
import type { S3ObjectModel } from './objects'
import type { Folder } from './useFolder'

export function useTransfers(bucket: () => S3ServiceModel, folder: Folder) {
  const manager = useFileManager()
  const { activity } = folder
  const { downloading } = activity

  async function upload(files: File[], prefix: string) {
    if (!files.length) return
    activity.runningUploads++
    await manager
      .createFiles(bucket(), files, prefix, folder.add)
      .catch(folder.failedWith(t('Загрузка файлов прервалась. Попробуйте снова.')))
      .finally(() => activity.runningUploads--)
    showNotification({ type: 'success', message: t('Загрузка файлов в хранилище завершена') })
  }

  const isDownloading = ({ key }: S3ObjectModel) => downloading.has(key)

  async function download(files: S3ObjectModel[]) {
    const wanted = files.filter((file) => !isDownloading(file))
    for (const { key } of wanted) downloading.add(key)
    await manager
      .downloadFiles(bucket(), wanted, saveBlob)
      .catch(toldAs(t('Не удалось скачать файлы')))
      .finally(() => wanted.forEach(({ key }) => downloading.delete(key)))
  }

  return { upload, download, isDownloading }
}
