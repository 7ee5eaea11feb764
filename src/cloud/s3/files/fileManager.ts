import { reactive, shallowReactive, watch } from 'vue'
import type { Resource } from '@/core/changes/resource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAppError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { defineTopicStore } from '@/session/topicStore'
import { askToStay } from '@/uikit/browser/askToStay'
import { showNotification } from '@/uikit/feedback/notifications'
import { firstNames, folderOf, nameOf, withEntries, type S3ObjectListPage, type S3ObjectModel } from './objects'
import { S3FileManagerService } from './S3FileManagerService'
import { createUploads, type Uploads } from './uploads'

/** What goes on in a bucket. It outlasts the page, which may be left and opened again in the meantime. */
function newActivity(manager: S3FileManagerService) {
  const activity = shallowReactive({
    /** Of the folder that is shown now. */
    listing: undefined as Resource<S3ObjectListPage, string> | undefined,
    downloading: reactive(new Set<string>()),
    /** The old keys of what is being renamed, and the new ones that it is about to take. */
    renaming: reactive(new Set<string>()),
    /** New keys of half-moved folders by old ones. A second attempt finds its own first half there, and may go on. */
    unfinished: new Map<string, string>(),
  })

  /** What belongs to another folder than the one that is shown never gets into its listing. */
  function show(objects: S3ObjectModel[]) {
    // Going on with a half-moved folder would put its old files over these.
    for (const [from, to] of activity.unfinished)
      if (objects.some(({ key }) => key.startsWith(to))) activity.unfinished.delete(from)
    const own = objects.filter((object) => folderOf(object) === activity.listing?.key)
    if (own.length) activity.listing!.update((page) => withEntries(page, own))
  }

  const uploads = createUploads(manager, {
    onArrived: show,
    onFailure: logFailure,
    onEnded({ arrived, wasCancelled, hasFailed }) {
      if (hasFailed || wasCancelled) void activity.listing?.refresh()
      if (hasFailed)
        showNotification({ type: 'error', message: t('Загрузка файлов прервалась. Попробуйте снова.{#upload}') })
      else if (arrived && !wasCancelled)
        showNotification({ type: 'success', message: t('Загрузка файлов в хранилище завершена') })
    },
  })
  return Object.assign(activity, { show, uploads })
}

const useStore = defineTopicStore('s3-file-manager', (topic) => {
  const manager = new S3FileManagerService()
  const activities = shallowReactive(new Map<string, ReturnType<typeof newActivity>>())
  topic.onReset(() => {
    for (const activity of activities.values()) {
      activity.listing = undefined // nothing is read any more for who has left
      activity.uploads.cancelAll()
    }
    manager.reset()
    activities.clear()
  })
  // Leaving ends the uploads, and what has begun must begin anew.
  watch(
    () => [...activities.values()].some(({ uploads }) => uploads.isBusy),
    (isBusy, _, onEnd) => isBusy && onEnd(askToStay()),
    { flush: 'sync' },
  )

  function activityIn(slug: string) {
    if (!activities.has(slug)) activities.set(slug, newActivity(manager))
    return activities.get(slug)!
  }
  return { get: () => manager, activityIn }
})

/** The one of the panel. It forgets the keys, and ends its transfers, when the customer leaves. */
export const useFileManager = () => useStore().get()
export const useBucketActivity = (slug: string) => useStore().activityIn(slug)

/** A file on its way would bring back what is removed, and be lost with the old name of what is renamed. */
export function refuseTargets({ findTargets }: Uploads, entries: S3ObjectModel[]) {
  const targets = findTargets(entries)
  if (targets.length)
    throw new AppError(
      t('Загрузка ещё идёт: {0}. Дождитесь её конца или отмените её.', [firstNames(targets.map(nameOf))]),
    )
}

/** Logs only the error's text: the error itself holds the signed request. */
export function logFailure(error: unknown) {
  const isCancelled = error instanceof Error && error.name === 'AbortError'
  if (!isCancelled) GlobalErrorHandler.handleError(new Error(`Object storage: ${String(error)}`))
}

/** For a `catch`: the global handler logs the storage's failures, but has no words for them. */
export const toldAs = (message: string) => (error: unknown) => {
  if (isAppError(error)) throw error
  logFailure(error)
  throw new AppError(message)
}
