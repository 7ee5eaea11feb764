import { reactive, shallowReactive } from 'vue'
import type { Resource } from '@/core/async/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAppError } from '@/core/errors/errors'
import { defineTopicStore } from '@/session/topicStore'
import type { S3ObjectListPage } from './objects'
import { S3FileManagerService } from './S3FileManagerService'

/** What goes on in a bucket. It outlasts the page, which may be left and opened again in the meantime. */
const newActivity = () =>
  shallowReactive({
    /** Of the folder that is shown now. */
    listing: undefined as Resource<S3ObjectListPage, string> | undefined,
    runningUploads: 0,
    downloading: reactive(new Set<string>()),
    /** The old keys of what is being renamed, and the new ones that it is about to take. */
    renaming: reactive(new Set<string>()),
    /** New keys of half-moved folders by old ones. A second attempt finds its own first half there, and may go on. */
    unfinished: new Map<string, string>(),
  })

const useStore = defineTopicStore('s3-file-manager', (topic) => {
  const manager = new S3FileManagerService()
  const activities = new Map<string, ReturnType<typeof newActivity>>()
  topic.onReset(() => {
    manager.reset()
    activities.clear()
  })

  function activityIn(slug: string) {
    if (!activities.has(slug)) activities.set(slug, newActivity())
    return activities.get(slug)!
  }
  return { get: () => manager, activityIn }
})

/** The one of the panel. It forgets the keys, and ends its transfers, when the customer leaves. */
export const useFileManager = () => useStore().get()
export const useBucketActivity = (slug: string) => useStore().activityIn(slug)

/** For a `catch`: the global handler logs the storage's failures, but has no words for them. */
export const toldAs = (message: string) => (error: unknown) => {
  if (isAppError(error)) throw error
  const isCancelled = error instanceof Error && error.name === 'AbortError'
  // Only its text: the error itself holds the signed request.
  if (!isCancelled) GlobalErrorHandler.handleError(new Error(`Object storage: ${String(error)}`))
  throw new AppError(message)
}
