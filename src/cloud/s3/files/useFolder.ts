import { onScopeDispose, watch } from 'vue'
import { onReturn } from '@/core/async/onReturn'
import { useResource } from '@/core/changes/useResource'
import { t } from '@/core/text/i18n'
import { useRunning } from '@/uikit/actions/useRunning'
import type { S3ServiceModel } from '../storageModel'
import { logFailure, toldAs, useBucketActivity, useFileManager } from './fileManager'
import { withEntries, type S3ObjectListPage, type S3ObjectModel } from './objects'

/** The most that the storage gives: subfolders stand among the files there, and those on a later page would be missed. */
const pageSize = 1000

export type Folder = ReturnType<typeof useFolder>

/** The listing of the folder that is shown. What belongs to another folder never gets into it. */
export function useFolder(bucket: () => S3ServiceModel, prefix: () => string) {
  const manager = useFileManager()
  const read = (folder: string, token?: string) =>
    manager.listFiles(bucket(), folder, pageSize, token).catch(toldAs(t('Не удалось загрузить данные')))

  const listing = useResource<S3ObjectListPage, string>({
    waits: true,
    empty: () => ({ entries: [] }),
    read: async (_, folder) => withEntries(await read(folder)),
  })
  // A transfer that was begun here may end when another page of the bucket is open: that page's listing shows it.
  const activity = useBucketActivity(bucket().slug)
  activity.listing = listing

  const load = () => listing.load(prefix())
  watch([prefix, () => bucket().accessKey], load, { immediate: true })
  // Files come by FTP and from colleagues too. Pages that were loaded one after another stay as they are.
  onScopeDispose(onReturn(() => listing.data.entries.length > pageSize || listing.refresh()))
  void manager.removeLeftovers(bucket()).catch(logFailure)

  const { isRunning: isLoadingMore, run } = useRunning()
  const loadMore = () =>
    run(async () => {
      const [folder, token] = [prefix(), listing.data.nextContinuationToken]
      const page = await read(folder, token)
      if (listing.key === folder && listing.data.nextContinuationToken === token)
        listing.update(({ entries }) => withEntries(page, entries))
    })

  // When all files shown are deleted, the next page is loaded, or the folder would look empty.
  watch(
    () => !listing.data.entries.length && listing.data.nextContinuationToken,
    (token) => token && loadMore(),
  )

  const add = (entry: S3ObjectModel) => activity.show([entry])
  const remove = (keys: string[]) =>
    activity.listing?.update((page) => ({ ...page, entries: page.entries.filter(({ key }) => !keys.includes(key)) }))

  /** For a `catch`: nobody knows how much of a failed change was made, so the folder is listed again. */
  const failedWith = (message: string) => (error: unknown) => {
    void activity.listing?.refresh()
    return toldAs(message)(error)
  }

  return { listing, activity, load, loadMore, isLoadingMore, add, remove, failedWith }
}
