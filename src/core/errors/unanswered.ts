import { GlobalErrorHandler } from './errorHandler'
import { isAbortError, isAppError } from './errors'

/** Neither refused nor called off, and the session stands: a change may have gone through with only its reply lost. */
export const isUnanswered = (error: unknown) =>
  !isAppError(error) && !isAbortError(error) && !GlobalErrorHandler.isThrowable(error)
