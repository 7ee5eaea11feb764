import { isAbortError, RequestError } from './errors'

/** A change that has failed so may have been made all the same. Below 500 the back end has answered, and has said no. */
export const mayHaveGoneThrough = (failure: unknown) =>
  failure instanceof RequestError && !(failure.status && failure.status < 500) && !isAbortError(failure)

/**
 * For the `catch` of a change: `lookUp` reads past the cache and gives the reply that the change would have had, if it shows
 * as made. Otherwise the failure stands.
 *
 *     await service.resize(request).catch(unlessDone(async () => (await readSize()) === request.size && { success: true }))
 */
export const unlessDone =
  <Reply>(lookUp: () => Promise<Reply | false | undefined>) =>
  async (failure: unknown): Promise<Reply> => {
    const reply = failure instanceof RequestError && !isAbortError(failure) && (await lookUp().catch(() => undefined))
    if (!reply) throw failure
    return reply
  }
