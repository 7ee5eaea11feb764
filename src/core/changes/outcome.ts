/** How a failed request has ended, and how a change is sent whose reply may get lost. */
import { AjaxJClientRequestError, AppError, doubtText, isAbortError, isAppError, RequestError } from '../errors/errors'

/**
 * - `left`: called off, or the session has ended. Nobody words it: throw it on.
 * - `refused`: the back end has said no, in words for the customer.
 * - `failed`: answered with 4xx, or by the older panel with a code, or begun offline. It was not done.
 * - `unknown`: no answer, 5xx, or a reply without what success brings. It may have been done.
 */
export type Outcome = 'left' | 'refused' | 'failed' | 'unknown'

export function outcomeOf(error: unknown): Outcome {
  if (isAppError(error)) return error.isUnclear ? 'unknown' : 'refused'
  if (error instanceof AjaxJClientRequestError) return error.identifier ? 'unknown' : 'failed'
  if (isAbortError(error)) return 'left'
  const { status = 0, change } = error instanceof RequestError ? error : {}
  if (change === 'unsent') return 'failed'
  if (status === 401 || status === 403) return 'left'
  return status >= 400 && status < 500 ? 'failed' : 'unknown'
}

/** Tells the customer that the change may have been done. `attempt` throws it on as it is. */
export class DoubtError extends AppError {
  override name = 'DoubtError'
  override isUnclear = true
  constructor(message = doubtText()) {
    super(message)
  }
}

interface Endings<Found> {
  /** Asks the back end whether it was done all the same. What this gives stands in for the reply. */
  done?: () => Promise<Found | false | undefined>
  /** Said when it may have been done, if there is more to say than that: what it means, and where to look. */
  doubt?: string
  /** Said when it has failed, and the back end hasn't told why. */
  failure?: string
  /** `failure` is said also in place of the back end's own reason. */
  hidesReason?: boolean
}

/**
 * Sends a change and tells truly how it has ended:
 *
 *     attempt(() => accept(service.restart({ id }), 'server'), { done: isRestarting, failure: t('…') })
 *
 * Needed only where the change can't simply be sent again (the transport does that with PUT, DELETE and whatever is declared
 * `repeatable`), or where a failure has words of its own.
 */
export async function attempt<Reply, Found = Reply>(
  send: () => Promise<Reply>,
  { done, doubt, failure, hidesReason }: Endings<Found>,
): Promise<Reply | Found> {
  try {
    return await send()
  } catch (error) {
    const outcome = outcomeOf(error)
    if (outcome === 'left' || error instanceof DoubtError || (outcome === 'refused' && !hidesReason)) throw error
    if (outcome === 'unknown') {
      const reply = await done?.().catch((lookUpFailure: unknown) => {
        if (outcomeOf(lookUpFailure) === 'left') throw lookUpFailure
      })
      if (reply) return reply
      if (done || doubt) throw new DoubtError(doubt)
    }
    // No answer is no failure: the global error handler says so.
    if (!failure || (error instanceof RequestError && error.change === 'unanswered')) throw error
    // `isUnclear` has a resource read itself anew: it may have been done.
    throw Object.assign(new AppError(failure), { isUnclear: outcome === 'unknown' })
  }
}
