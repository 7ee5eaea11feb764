import { createAbortError, isAbortError, isAppError } from '@/core/errors/errors'
import { onCustomerLeft } from '@/session/topicStore'

interface Creation<Request, Item> {
  /** Throws what the back end refuses. */
  create: (request: Request) => Promise<Item>
  /** The customer's services that bear the request's name, read past the cache. */
  findNamesakes: (request: Request) => Promise<Item[]>
}

/**
 * The `send` of one form's order, for which a lost reply doesn't become a second service: it looks for a new one of that
 * name, at once and again before the next attempt. With the service comes the request that has made it.
 */
export function createOnce<Request, Item extends { id: string | number }>({
  create,
  findNamesakes,
}: Creation<Request, Item>) {
  /** Names need not be unique: `older` bore this one before the order. */
  const unanswered: { request: Request; older: Item[] }[] = []

  /** After a switch of accounts the order would go out as the other account's. */
  async function lookUp(request: Request) {
    let hasLeft = false
    const stopListening = onCustomerLeft(() => (hasLeft = true))
    const namesakes = await findNamesakes(request).finally(stopListening)
    if (hasLeft) throw createAbortError()
    return namesakes
  }

  async function findUnanswered() {
    for (const { request, older } of unanswered) {
      const created = (await lookUp(request)).find(({ id }) => !older.some((other) => other.id === id))
      if (created) return { created, request }
    }
  }

  async function send(request: Request) {
    const earlier = await findUnanswered()
    if (earlier) return earlier
    const older = await lookUp(request)
    try {
      return { created: await create(request), request }
    } catch (error) {
      if (isAppError(error) || isAbortError(error)) throw error
      unanswered.push({ request, older })
      const found = await findUnanswered().catch(() => undefined)
      if (!found) throw error
      return found
    }
  }

  /** `findUnanswered` looks once more without ordering, and throws while the outcome can't be known. */
  return Object.assign(send, { findUnanswered })
}
