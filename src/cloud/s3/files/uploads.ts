import { shallowReactive } from 'vue'
import type { S3ServiceModel } from '../storageModel'
import { folderOf, isFolder, type S3ObjectModel } from './objects'
import { isPassing, persistently } from './persistently'
import type { S3FileManagerService } from './S3FileManagerService'

export interface Upload {
  key: string
  readonly file: File
  /** The file's name is taken: it gets a free one when its turn comes. */
  needsName: boolean
  /** The customer has agreed to replace the old file. */
  readonly mayReplace: boolean
  sent: number
  isStalled: boolean
  cancelling: AbortController
}

const atOnce = 4
/** The listing takes what has arrived in heaps: sorting it anew for each of 10,000 files would freeze the page. */
const heapTime = 500

/** "photo.jpg" becomes "photo (1).jpg". */
export const numbered = (key: string, number: number) => key.replace(/([^/])(\.[^./]*)?$/, `$1 (${number})$2`)
/** Tells a file that is chosen again for the same folder. Some phones call every new photo "image.jpg". */
const markOf = ({ key, file }: Pick<Upload, 'key' | 'file'>) =>
  [folderOf({ key }), file.name, file.size, file.lastModified].join('/')

interface UploadEvents {
  onArrived: (objects: S3ObjectModel[]) => void
  /** Nothing is on its way any more. Those that failed are in `failed`; what was cancelled may have arrived all the same. */
  onEnded: (result: { arrived: number; wasCancelled: boolean; hasFailed: boolean }) => void
  onFailure: (error: unknown) => void
}

export type Uploads = ReturnType<typeof createUploads>

/** What is on its way into one bucket: a few files at a time, in the order in which they were chosen. */
export function createUploads(manager: S3FileManagerService, { onArrived, onEnded, onFailure }: UploadEvents) {
  const state = shallowReactive({
    running: [] as readonly Upload[],
    failed: [] as readonly Upload[],
    /** Since nothing was on its way; without those that were cancelled. */
    count: 0,
    size: 0,
    arrived: 0,
    arrivedSize: 0,
  })
  let bucket: S3ServiceModel
  let waiting: readonly Upload[] = []
  let wasCancelled = false
  let hasFailed = false
  let heap: S3ObjectModel[] = []
  let heapTimer: ReturnType<typeof setTimeout> | undefined

  const underWay = () => [...state.running, ...waiting]
  const holds = (key: string) => underWay().some((upload) => upload.key === key)

  /** Those entries that a file on its way will replace, or be put into. */
  function findTargets(entries: S3ObjectModel[]) {
    const keys = underWay().map(({ key }) => key)
    return entries.filter((entry) =>
      keys.some((key) => (isFolder(entry) ? key.startsWith(entry.key) : key === entry.key)),
    )
  }

  function takeWaiting() {
    const all = waiting
    waiting = []
    return all
  }

  function showHeap() {
    clearTimeout(heapTimer)
    heapTimer = undefined
    if (heap.length) onArrived(heap)
    heap = []
  }

  async function findName(upload: Upload) {
    const { key } = upload
    const { signal } = upload.cancelling
    const isTaken = (name: string) => persistently(() => manager.exists(bucket, name), { signal })
    // It may have waited for an hour, and another device may have used its name since.
    if (!upload.mayReplace) upload.needsName ||= await isTaken(key)
    for (let number = 1; upload.needsName; number++) {
      const free = numbered(key, number)
      if (holds(free)) continue
      upload.key = free // at once, so that no other takes it meanwhile
      upload.needsName = await isTaken(free)
    }
  }

  async function send(upload: Upload) {
    const { file, cancelling, mayReplace } = upload
    await findName(upload)
    await manager.createFile(bucket, file, upload.key, {
      signal: cancelling.signal,
      mayReplace,
      onSent: (bytes) => (upload.sent = Math.min(bytes, file.size)),
      onStalled: (isStalled) => (upload.isStalled = isStalled),
    })
    heap.push({ key: upload.key, size: file.size, date: new Date() })
    heapTimer ??= setTimeout(showHeap, heapTime)
    state.arrived++
    state.arrivedSize += file.size
  }

  function discount(uploads: readonly Upload[]) {
    state.count -= uploads.length
    state.size -= uploads.reduce((sum, { file }) => sum + file.size, 0)
  }

  async function run(upload: Upload) {
    state.running = [...state.running, upload]
    try {
      await send(upload)
    } catch (error) {
      let stopped = [upload]
      if (upload.cancelling.signal.aborted) wasCancelled = true
      else {
        hasFailed = true
        onFailure(error)
        // The storage has been silent for minutes: each of the others would wait as long.
        if (isPassing(error)) stopped = stopped.concat(takeWaiting())
        state.failed = [...state.failed, ...stopped]
      }
      discount(stopped)
    }
    state.running = state.running.filter((other) => other !== upload)
    startNext()
  }

  function startNext() {
    while (state.running.length < atOnce) {
      // Of two files with the same name the later one has to arrive last, as it replaces the other.
      const index = waiting.findIndex(({ key }) => !state.running.some((other) => other.key === key))
      if (index < 0) break
      const next = waiting[index]
      waiting = waiting.filter((upload) => upload !== next)
      void run(next)
    }
    if (state.running.length) return
    showHeap()
    // What failed may have been sent again meanwhile.
    const result = { arrived: state.arrived, wasCancelled, hasFailed: hasFailed && state.failed.length > 0 }
    wasCancelled = hasFailed = false
    Object.assign(state, { count: 0, size: 0, arrived: 0, arrivedSize: 0 })
    onEnded(result)
  }

  function enqueue(uploads: readonly Upload[]) {
    if (!uploads.length) return
    waiting = waiting.concat(uploads)
    state.count += uploads.length
    state.size += uploads.reduce((sum, { file }) => sum + file.size, 0)
    startNext()
  }

  function add(files: Pick<Upload, 'file' | 'key' | 'needsName' | 'mayReplace'>[]) {
    // `retry` would store what is chosen again a second time.
    const chosen = new Set(files.map(markOf))
    state.failed = state.failed.filter((upload) => !chosen.has(markOf(upload)))
    enqueue(
      files.map((file) => shallowReactive({ ...file, sent: 0, isStalled: false, cancelling: new AbortController() })),
    )
  }

  function retry() {
    const { failed } = state
    state.failed = []
    for (const upload of failed) Object.assign(upload, { sent: 0, isStalled: false })
    enqueue(failed)
  }

  function cancelAll() {
    discount(takeWaiting())
    for (const { cancelling } of state.running) cancelling.abort()
  }

  return {
    state,
    get isBusy() {
      return state.running.length > 0
    },
    get sentSize() {
      return state.running.reduce((sum, { sent }) => sum + sent, state.arrivedSize)
    },
    underWay,
    holds,
    findTargets,
    add,
    retry,
    cancelAll,
    dismissFailed: () => void (state.failed = []),
    /** The keys may be replaced while files are on their way. */
    useBucket: (model: S3ServiceModel) => void (bucket = model),
  }
}
