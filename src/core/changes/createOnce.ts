import { ifSoon } from '../async/ifSoon'
import { AppError } from '../errors/errors'
import { attempt, DoubtError, forgetDoubt, isUnanswered, noteDoubt, orDoubt, outcomeOf, settleDoubt } from './outcome'

type Id = string | number

interface Creation<Request, Item> {
  /** Names the order: see `attempt`. */
  order: (request: Request) => string
  /** Throws what the back end refuses. */
  create: (request: Request) => Promise<Item>
  /** Whatever the back end has by now that `request` may have made: alike in all that was ordered. Past every cache. */
  find: (request: Request) => Promise<Item[]>
  /** The whole list beside the button, which spares a read: not where a press reloads it. */
  known?: (request: Request) => readonly { id?: Id }[] | undefined
  /** Said when it has failed, and the back end hasn't told why. */
  failure?: string
}

/**
 * The sender of an order, or of whatever else adds a record each time it is sent. If the reply is lost, it looks for a record
 * that wasn't there before. If there is none, the customer reads that the request may have been accepted.
 */
export function createOnce<Request, Item extends { id?: Id }>(creation: Creation<Request, Item>) {
  const { create, find, known, failure } = creation
  return async (request: Request): Promise<Item> => {
    const order = creation.order(request)
    await settleDoubt(order)
    // Replies get lost where lists are slow, too. Without the list nobody could tell then whether the order was made.
    const before = (known?.(request) ?? (await ifSoon(find(request), 5000)))?.map(({ id }) => id)
    const findMade = before && (async () => (await find(request)).find(({ id }) => !before.includes(id)))
    try {
      return await attempt(() => create(request), { failure })
    } catch (error) {
      if (outcomeOf(error) !== 'unknown') throw error
      noteDoubt(order, error, findMade)
      const made = await findMade?.().catch(orDoubt())
      if (!made && (isUnanswered(error) || !before)) throw new DoubtError()
      forgetDoubt(order)
      if (made) return made
      throw new AppError(failure) // the service itself has answered, and there is nothing
    }
  }
}
