import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAbortError } from '@/core/errors/errors'

/** For `catch`: whatever has gone wrong is told in these words, unless the session has ended. */
export const failWith =
  (message: string) =>
  (error: unknown): never => {
    throw isAbortError(error) || GlobalErrorHandler.isThrowable(error) ? error : new AppError(message)
  }
