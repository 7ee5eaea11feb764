import { AppError, isAppError } from '@/core/errors/errors'
import { defineTopicStore } from '@/session/topicStore'
import { S3FileManagerService } from './S3FileManagerService'

const useStore = defineTopicStore('s3-file-manager', (topic) => {
  const manager = new S3FileManagerService()
  topic.onReset(() => manager.reset())
  return { get: () => manager }
})

/** The one of the panel. It forgets the keys, and ends its transfers, when the customer leaves. */
export const useFileManager = () => useStore().get()

/** For a `catch`: the storage's failures mean nothing to the global handler, which would show none of them. */
export const toldAs = (message: string) => (error: unknown) => {
  if (isAppError(error)) throw error
  console.warn('[s3]', String(error))
  throw new AppError(message)
}
