/** How a failed request has ended, and how a change is sent whose reply may get lost. */
import { AjaxJClientRequestError, AppError, doubtText, isAbortError, isAppError, RequestError } from '../errors/errors'
import { getStorageItem, removeStorageItem, setStorageItem } from '../storage/storage'
import { t } from '../text/i18n'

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

/** The back end may still be at work on it: at most its gateway has answered. */
export const isUnanswered = (error: unknown) => error instanceof RequestError && error.change === 'unanswered'

/** Tells the customer that the change may have been done. `attempt` throws it on as it is. */
export class DoubtError extends AppError {
  override name = 'DoubtError'
  override isUnclear = true
  constructor(message = doubtText()) {
    super(message)
  }
}

/** In ms. The back end may go on with an order whose gateway has given up. */
const longestWork = 60_000
/** In s. Later the customer has long seen how it ended. */
const longestDoubt = 600

/** Of the orders in doubt. They may hold passwords, so only this page remembers them. */
const lookUps = new Map<string, (() => Promise<unknown>) | undefined>()

/**
 * Until when it may be under way: 0 where the service itself has answered. In the browser's storage, since a customer who
 * looks, finds nothing yet and comes back would buy the same twice.
 */
export function noteDoubt(order: string, error: unknown, lookUp?: () => Promise<unknown>) {
  lookUps.set(order, lookUp)
  setStorageItem(order, isUnanswered(error) ? Date.now() + longestWork : 0, 'doubt', { lifetime: longestDoubt })
}

export function forgetDoubt(order: string) {
  lookUps.delete(order)
  removeStorageItem(order, 'doubt')
}

/** For a look-up: where it fails, nobody knows. */
export const orDoubt = (text?: string) => (error: unknown) => {
  throw outcomeOf(error) === 'left' ? error : new DoubtError(text)
}

/** Comes before the next such order. Throws while the last one may be under way, and once if it was accepted. */
export async function settleDoubt(order: string) {
  const until = await getStorageItem<number>(order, 'doubt')
  if (until === null) return
  const lookUp = lookUps.get(order)
  const text = lookUp
    ? t('Прошлый запрос ещё проверяется, а новый не отправлен. Попробуйте через минуту')
    : t(
        'Прошлый запрос мог быть принят, проверьте это. Новый не отправлен: нажмите ещё раз через минуту, если прошлый не принят или нужен ещё один',
      )
  const made = await lookUp?.().catch(orDoubt(text))
  if (!made && Date.now() < until) throw new DoubtError(text)
  forgetDoubt(order)
  if (made)
    throw new DoubtError(
      t('Прошлый запрос принят, проверьте его. Новый не отправлен: нажмите ещё раз, только если нужен ещё один'),
    )
}

interface Endings<Found> {
  /**
   * Names an order by its kind and place, such as "server" or "snapshot 18762": never by what differs with each form, nor by a
   * secret. If it ends without an answer, for a minute the next press only looks for it, wherever the customer is by then.
   */
  order?: string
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
  { order, done, doubt, failure, hidesReason }: Endings<Found>,
): Promise<Reply | Found> {
  try {
    if (order) await settleDoubt(order)
    return await send()
  } catch (error) {
    const outcome = outcomeOf(error)
    if (outcome === 'left' || error instanceof DoubtError || (outcome === 'refused' && !hidesReason)) throw error
    if (outcome === 'unknown') {
      const reply = await done?.().catch((lookUpFailure: unknown) => {
        if (outcomeOf(lookUpFailure) === 'left') throw lookUpFailure
      })
      if (reply) return reply
      if (order) noteDoubt(order, error, done)
      if (done || doubt) throw new DoubtError(doubt)
    }
    // No answer is no failure: the global error handler says so.
    if (!failure || isUnanswered(error)) throw error
    throw Object.assign(new AppError(failure), { isUnclear: outcome === 'unknown' })
  }
}
