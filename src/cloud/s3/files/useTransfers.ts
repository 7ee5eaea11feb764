import { watch } from 'vue'
import { t } from '@/core/text/i18n'
import { usePresence } from '@/uikit/actions/usePresence'
import { saveBlob } from '@/uikit/browser/downloads'
import type { S3ServiceModel } from '../storageModel'
import { toldAs, useFileManager } from './fileManager'
import type { S3ObjectModel } from './objects'
import type { Folder } from './useFolder'

export type TakenAnswer = 'replace' | 'keep both' | 'skip'

export function useTransfers(
  bucket: () => S3ServiceModel,
  { activity }: Folder,
  askAboutTaken: (names: string[]) => Promise<TakenAnswer | undefined>,
) {
  const manager = useFileManager()
  const { downloading, renaming, uploads } = activity
  const presence = usePresence()
  watch(bucket, uploads.useBucket, { immediate: true })

  async function upload(files: File[], prefix: string) {
    // A Mac may write "й" as two signs: the same name would stand there twice.
    const spellings = ({ name }: File) => ['NFC', 'NFD'].map((form) => prefix + name.normalize(form))
    const seen = await manager
      .findTaken(bucket(), prefix, [...new Set(files.flatMap(spellings))])
      .catch(toldAs(t('Загрузка файлов прервалась. Попробуйте снова.{#upload}')))
    const chosen = files.map((file) => {
      const keys = spellings(file)
      return { file, key: keys.find((key) => seen.has(key)) ?? keys[0], needsName: false, mayReplace: false }
    })
    for (const { key } of uploads.underWay()) seen.add(key)
    for (const key of renaming) seen.add(key)
    const taken = new Set(chosen.filter(({ key }) => seen.has(key) || !seen.add(key)))
    const ask = () => askAboutTaken([...taken].map(({ file }) => file.name))
    const answer = taken.size && presence.isHere() ? await ask() : 'keep both'
    // A customer who has left the page can't answer, so the chosen files go up under free names.
    if (!answer && presence.isHere()) return
    // A rename ends with deleting the old name, and would delete a new file of that name, too.
    for (const one of taken) {
      one.needsName = answer !== 'replace' || renaming.has(one.key)
      one.mayReplace = !one.needsName
    }
    uploads.add(answer === 'skip' ? chosen.filter((one) => !taken.has(one)) : chosen)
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
