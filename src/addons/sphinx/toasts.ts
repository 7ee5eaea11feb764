import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAbortError } from '@/core/errors/errors'
import { showNotification } from '@/uikit/feedback/notifications'

export const tellSuccess = (message: string) => showNotification({ type: 'success', message })

/** For a `catch`: the failure is told in these words. An ended session and a page that was left stay what they are. */
export const failAs = (message: string) => (error: unknown) => {
  throw isAbortError(error) || GlobalErrorHandler.isThrowable(error) ? error : new AppError(message)
}
