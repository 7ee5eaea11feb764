import { isAbortError, RequestError } from '@/core/errors/errors'

/** A change whose reply is lost may have been made: it fails only where `isDone` doesn't find it. */
export async function unlessDone(change: Promise<unknown>, isDone: () => Promise<boolean>) {
  try {
    await change
  } catch (failure) {
    const isUnanswered = failure instanceof RequestError && !isAbortError(failure)
    if (!isUnanswered || !(await isDone().catch(() => false))) throw failure
  }
}
