import { getCurrentScope, onScopeDispose } from 'vue'
import { ifSoon } from '../async/ifSoon'
import { AppError, RequestError } from '../errors/errors'
import { ports } from '../ports'
import { t } from '../text/i18n'
import { isSame } from './edits'
import { DoubtError, outcomeOf } from './outcome'

type Id = string | number

interface Creation<Request, Item> {
  /** Throws what the back end refuses. */
  create: (request: Request) => Promise<Item>
  /** Whatever the back end has by now that `request` may have made: alike in all that was ordered. Past every cache. */
  find: (request: Request) => Promise<Item[]>
  /** The whole list beside the button, as the customer has seen it: not where a press reloads it. Else `find` is asked. */
  known?: (request: Request) => readonly { id?: Id }[] | undefined
}

/** In ms. The back end may go on with an order whose gateway has given up. */
const longestWork = 60_000

/**
 * The sender of an order, or of whatever else adds a record each time it is sent. If the reply is lost, it looks for a record
 * that wasn't there before. If there is none, the customer reads that the request may have been accepted, and for a minute
 * his next press only looks again: so nothing is bought twice. A later press is an order of its own. Where he can't know yet
 * that the earlier one was done, he is told before another goes out.
 */
export function createOnce<Request, Item extends { id?: Id }>({ create, find, known }: Creation<Request, Item>) {
  /** The last order, while it may have been done. `before`: the ids that stood there; without them no look-up can tell. */
  let open: { request: Request; before?: (Id | undefined)[]; since: number } | undefined
  const stopListening = ports.onCustomerLeft(() => (open = undefined))
  if (getCurrentScope()) onScopeDispose(stopListening)

  const idsOf = (items?: readonly { id?: Id }[]) => items?.map(({ id }) => id)

  async function findMade({ request, before }: NonNullable<typeof open>) {
    const fail = (error: unknown) => {
      throw outcomeOf(error) === 'left' ? error : new DoubtError()
    }
    return before && (await find(request).catch(fail)).find(({ id }) => !before.includes(id))
  }

  /** Throws where `request` may be meant for the order that is still open. */
  async function endOpen(last: NonNullable<typeof open>, request: Request) {
    const made = await findMade(last)
    const isRecent = Date.now() - last.since < longestWork
    if (isRecent && !made)
      throw new DoubtError(
        last.before && t('Прошлый запрос ещё проверяется, а новый не отправлен. Попробуйте через минуту'),
      )
    open = undefined
    const isShown = made && idsOf(known?.(last.request))?.includes(made.id)
    if (made && (!isShown || (isRecent && isSame(last.request, request))))
      throw new DoubtError(
        t('Прошлый запрос принят, проверьте его. Новый не отправлен: нажмите ещё раз, только если нужен ещё один'),
      )
  }

  return async (request: Request): Promise<Item> => {
    if (open) await endOpen(open, request)
    // Replies get lost where lists are slow, too. Without the list nobody could tell then whether the order was made.
    const before = idsOf(known?.(request) ?? (await ifSoon(find(request), 5000)))
    try {
      return await create(request)
    } catch (error) {
      if (outcomeOf(error) !== 'unknown') throw error
      open = { request, before, since: Date.now() }
      const made = await findMade(open)
      const isAtWork = error instanceof RequestError && error.change === 'unanswered'
      if (!made && (isAtWork || !before)) throw new DoubtError()
      open = undefined
      if (made) return made
      throw new AppError() // the service itself has answered, and there is nothing
    }
  }
}
