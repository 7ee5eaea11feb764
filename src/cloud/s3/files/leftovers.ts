import { ifSoon } from '@/core/async/ifSoon'

/**
 * Uploads in parts that were begun in this browser and neither completed nor removed: their parts are billed where no listing
 * shows them. They are kept in a database of their own, since signing out empties the browser's other storage.
 */
export interface UnfinishedUpload {
  Bucket: string
  Key: string
  UploadId: string
}

const openDatabase = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('zorun-unfinished-uploads', 1)
    request.onupgradeneeded = () => request.result.createObjectStore('uploads', { keyPath: 'UploadId' })
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error!)
  })

/** Without a database, as in some private windows, nothing is remembered. */
async function inUploads<Result>(act: (uploads: IDBObjectStore) => IDBRequest<Result>) {
  try {
    const database = await openDatabase()
    const request = act(database.transaction('uploads', 'readwrite').objectStore('uploads'))
    return await new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error!)
    }).finally(() => database.close())
  } catch {
    return undefined
  }
}

const lockOf = ({ UploadId }: UnfinishedUpload) => `zorun-upload-${UploadId}`
const forget = ({ UploadId }: UnfinishedUpload) => inUploads((uploads) => uploads.delete(UploadId))

/** The browser frees the lock of a page that is gone: so other tabs know an upload that runs from one that was left. */
export async function rememberUpload(upload: UnfinishedUpload) {
  let release = () => {}
  void navigator.locks
    ?.request(lockOf(upload), () => new Promise<void>((resolve) => (release = resolve)))
    .catch(() => {})
  await ifSoon(inUploads((uploads) => uploads.put(upload)))
  return {
    release: () => release(),
    forget: () => void forget(upload).then(() => release()),
  }
}

export async function removeLeftovers(bucket: string, remove: (upload: UnfinishedUpload) => Promise<unknown>) {
  const all = (await inUploads((uploads) => uploads.getAll() as IDBRequest<UnfinishedUpload[]>)) ?? []
  const removeUnlessItRuns = (upload: UnfinishedUpload) =>
    navigator.locks?.request(lockOf(upload), { ifAvailable: true }, async (lock) => {
      if (!lock) return
      await remove(upload)
      await forget(upload)
    })
  await Promise.all(all.filter(({ Bucket }) => Bucket === bucket).map(removeUnlessItRuns))
}
