import { GlobalErrorHandler } from '../errors/errorHandler'
import { isAbortError, isAppError } from '../errors/errors'

/**
 * For a change of which perhaps only the reply is lost: `await send().catch(unlessDone(isThere))`. A failure that is no
 * refusal is forgiven when `isDone`, asking the back end, finds the change made.
 */
export const unlessDone = (isDone: () => Promise<unknown>) => async (error: unknown) => {
  const isUncertain = !isAppError(error) && !isAbortError(error) && !GlobalErrorHandler.isThrowable(error)
  if (!isUncertain || !(await isDone().catch(() => false))) throw error
}
