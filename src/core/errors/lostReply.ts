/**
 * The reply was lost: did it happen? Who is told of a failure presses again, so the back end is asked first.
 *
 * - `unlessDone`: a change whose result shows in a record (gone, renamed, restarting); a resource's is `unlessShown`. It
 *   stands behind `accept`, which throws an empty reply.
 * - `createOnce`: an order, or whatever else adds a record each time it is sent; a store's is `createEachOnce`.
 * - `warnOfPassword`, `warnsThat`: a new password, or what else nothing shows.
 * - `isUnanswered`: where nothing can tell, so that the customer is warned or the page reloaded.
 */
import { outcomeOf } from '../changes/outcome'
import { ports } from '../ports'
import { t } from '../text/i18n'
import { isMadeSince, serverNow } from '../transport/serverClock'
import { AjaxJClientRequestError, AppError, createAbortError, isAppError, RequestError } from './errors'

/**
 * Neither refused nor called off, and the session stands: a change may have gone through with only its reply lost. An empty
 * reply, where success brings something, is none either.
 */
export const isUnanswered = (error: unknown) => (isAppError(error) ? error.isUnclear : outcomeOf(error) !== 'left')

/**
 * `.catch(failsAs(t('…')))`: a failed request is told in these words. A refusal and the end of the session keep theirs. It stands
 * last: what it throws is final, and no look-up behind it would ask.
 */
export const failsAs = (message: string) => (error: unknown) => {
  throw isUnanswered(error) ? new AppError(message) : error
}

/** The same, where a refusal gets these words too. */
export const alwaysFailsAs = (message: string) => (error: unknown) => {
  throw outcomeOf(error) === 'left' ? error : new AppError(message)
}

/**
 * For a change of which perhaps only the reply is lost: `await send().catch(unlessDone(isThere))`. A failure that is no
 * refusal is forgiven when `lookUp`, asking the back end, finds the change made. What it gives stands in for the reply.
 */
export const unlessDone =
  <Reply>(lookUp: () => Promise<Reply | false | undefined>) =>
  async (error: unknown): Promise<Reply> => {
    const reply = isUnanswered(error) && (await lookUp().catch(() => undefined))
    if (!reply) throw error
    return reply
  }

/** What was answered with 4xx has failed, and what the older panel refuses by a code; an identifier there means a fault. */
export function isTurnedDown(error: unknown) {
  if (error instanceof AjaxJClientRequestError) return !error.identifier
  const status = error instanceof RequestError ? (error.status ?? 0) : 0
  return status >= 400 && status < 500
}

/** Neither done for sure nor refused. */
export const mayBeDone = (error: unknown) => isUnanswered(error) && !isTurnedDown(error)

/** For a change that no look-up can show: the customer is told what may have happened. */
export const warnsThat =
  (message: () => string) =>
  (error: unknown): never => {
    throw mayBeDone(error) ? new AppError(message()) : error
  }

/** Such as a new password: `.catch(warnOfPassword)`. */
export const warnOfPassword = warnsThat(() =>
  t('Ответ сервера не получен: пароль мог измениться. Отправьте его ещё раз'),
)

interface Made {
  id: string | number
  created_at?: string
  date_create?: string
}

/** Sent before the page was loaded anew, and unanswered. */
export interface CutOff {
  /** By the server's clock. */
  since?: number
  /** The records with the same words that stood on the screen then. */
  known: Made['id'][]
}
export const isMadeBy = ({ since, known }: CutOff) => {
  const older = new Set(known)
  return (item: Made) => !older.has(item.id) && isMadeSince(since, item.created_at ?? item.date_create) === true
}

interface Creation<Request, Item extends Made> {
  /** Throws what the back end refuses. */
  create: (request: Request) => Promise<Item>
  /** The customer's records that bear the request's name, read past the cache; asked for only after a lost reply. */
  findNamesakes: (request: Request) => Promise<Item[]>
  /**
   * Those that stand on the screen before the order. Needed where records tell no time, good where they do. Undefined while
   * they have not been read: then only its time proves a record new.
   */
  known?: (request: Request) => Pick<Made, 'id'>[] | undefined
  /**
   * Who has changed the form between two attempts is told what the earlier one has made, and that counts as no success. With
   * `false` the owner compares the requests himself.
   */
  tellsEarlier?: boolean
  /** From this very form. */
  cutOff?: CutOff & { request: Request }
}

/** Where a pin goes and which free name was reserved is no choice of the customer's. */
const wordsOf = (request: unknown) =>
  JSON.stringify(request, (name, value: unknown) =>
    name === 'ui_pinned_after_rank' || name === 'variables' ? undefined : value,
  )

/**
 * The `send` of one form's order, for which a lost reply doesn't become a second purchase: it looks for a new one of that
 * name, at once and again before the next attempt. With the record comes the request that has made it. The first attempt
 * waits for nothing.
 */
export function createOnce<Request, Item extends Made>({
  create,
  findNamesakes,
  known,
  tellsEarlier = true,
  cutOff,
}: Creation<Request, Item>) {
  const unanswered: { request: Request; isNew: (item: Item) => boolean }[] = []
  if (cutOff) unanswered.push({ request: cutOff.request, isNew: isMadeBy(cutOff) })

  /** Names need not be unique: what stood there before, or was made before, is another one. */
  function notePress(request: Request) {
    const pressed = serverNow()
    const stood = known?.(request)
    const older = new Set(stood?.map(({ id }) => id))
    return (item: Item) =>
      !older.has(item.id) && (isMadeSince(pressed, item.created_at ?? item.date_create) ?? (!known || Boolean(stood)))
  }

  /** After a switch of accounts the order would go out as the other account's. */
  async function lookUp(request: Request) {
    let hasLeft = false
    const stopListening = ports.onCustomerLeft(() => (hasLeft = true))
    const namesakes = await findNamesakes(request).finally(stopListening)
    if (hasLeft) throw createAbortError()
    return namesakes
  }

  async function findUnanswered() {
    for (const { request, isNew } of unanswered) {
      const created = (await lookUp(request)).find(isNew)
      if (created) return { created, request }
    }
  }

  const tellDoubt = warnsThat(() =>
    t(
      'Ответ сервера не получен, но запрос мог быть принят. Нажмите ещё раз: сначала мы проверим это и не отправим его дважды',
    ),
  )

  async function send(request: Request) {
    const look = () => findUnanswered().catch(tellDoubt)
    // A reply with nothing in it reads like an empty list, which new customers do have: it is believed the second time.
    const earlier = unanswered.length && ((await look()) ?? (await look()))
    if (earlier && tellsEarlier && wordsOf(earlier.request) !== wordsOf(request)) {
      unanswered.length = 0 // who presses again wants both
      throw new AppError(
        t('Предыдущий заказ принят, каким он был до изменений. Новый не отправлен: нажмите ещё раз, если нужны оба'),
      )
    }
    if (earlier) return earlier
    const isNew = notePress(request)
    try {
      return { created: await create(request), request }
    } catch (error) {
      if (!isUnanswered(error)) throw error
      unanswered.unshift({ request, isNew }) // looked for first
      const found = await findUnanswered().catch((failure: unknown) =>
        tellDoubt(outcomeOf(failure) === 'left' ? failure : error),
      )
      if (!found) throw error
      return found
    }
  }

  /** `findUnanswered` looks once more without ordering, and throws while the outcome can't be known. */
  return Object.assign(send, { findUnanswered })
}

/**
 * For a store, which outlives its forms: only a repetition of the request that was left unanswered is held back. With
 * `tellsEarlier` any other one is too, until the customer has been told what came of the first. `cutOff` is the same request,
 * sent in an earlier life of the page.
 */
export function createEachOnce<Request, Item extends Made>(creation: Creation<Request, Item>) {
  let last: { words: string; send: (request: Request) => Promise<{ created: Item }> } | undefined
  ports.onCustomerLeft(() => (last = undefined))

  return async (request: Request, cutOff?: CutOff) => {
    const words = JSON.stringify(request)
    const isAnother = last?.words !== words && !creation.tellsEarlier
    if (!last || isAnother)
      last = { words, send: createOnce({ ...creation, cutOff: cutOff && { ...cutOff, request } }) }
    const { created } = await last.send(request)
    last = undefined
    return created
  }
}
