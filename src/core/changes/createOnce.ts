import { getCurrentScope, onScopeDispose } from 'vue'
import { ifSoon } from '../async/ifSoon'
import { AppError, doubtText } from '../errors/errors'
import { ports } from '../ports'
import { t } from '../text/i18n'
import { DoubtError, outcomeOf } from './outcome'

type Id = string | number

interface Creation<Request, Item> {
  /** Throws what the back end refuses. */
  create: (request: Request) => Promise<Item>
  /** Whatever the back end has by now that `request` may have made: alike in all that was ordered. Past every cache. */
  find: (request: Request) => Promise<Item[]>
  /** The list beside the button, if it is loaded: what stood there before. Else `find` is asked before the request goes out. */
  known?: (request: Request) => readonly { id?: Id }[] | undefined
  /** Customers order the very same again, such as a run: the next press may mean another, and is asked. */
  mayRepeat?: boolean
  /** It costs nothing: after an unanswered request only the same one is looked for first, an edited one goes out at once. */
  isFree?: boolean
}

/** Tells whether two requests order the same. A pin's place and a reserved name may differ: the customer hasn't chosen them. */
const wordsOf = (request: unknown) =>
  JSON.stringify(request, (name, value: unknown) =>
    name === 'ui_pinned_after_rank' || name === 'variables' ? undefined : value,
  )

/**
 * The sender of an order, or of whatever else adds a record each time it is sent. If the reply is lost, it looks for a record
 * that wasn't there before, at once and again before the next attempt: so nothing is bought twice. If it finds none, the
 * customer reads that the request may have been accepted.
 */
export function createOnce<Request, Item extends { id?: Id }>({
  create,
  find,
  known,
  mayRepeat,
  isFree,
}: Creation<Request, Item>) {
  /** The last request, while it may have been done. `before`: the ids that stood there; without them no look-up can tell. */
  let open: { request: Request; before?: (Id | undefined)[] } | undefined
  const stopListening = ports.onCustomerLeft(() => (open = undefined))
  if (getCurrentScope()) onScopeDispose(stopListening)

  const idsOf = (items?: readonly { id?: Id }[]) => items?.map(({ id }) => id)

  async function findMade({ request, before }: NonNullable<typeof open>) {
    const found = before && (await find(request).catch((error: unknown) => tellDoubt(error)))
    return found?.find(({ id }) => !before!.includes(id))
  }

  function tellDoubt(error: unknown): never {
    if (outcomeOf(error) === 'left') throw error
    throw new DoubtError(
      open?.before
        ? t(
            'Подтверждения нет, но запрос мог быть принят. Нажмите ещё раз: сначала мы проверим это и не отправим его дважды',
          )
        : doubtText(),
    )
  }

  /** `before`: the same request was sent before the page was loaded anew, when these records stood there. */
  return async (request: Request, before?: Id[]): Promise<Item> => {
    if (before) open = { request, before }
    const isSame = wordsOf(open?.request) === wordsOf(request)
    if (open && (isSame || !isFree)) {
      const made = await findMade(open)
      open = undefined
      if (made && isSame && !mayRepeat) return made
      if (made) throw new AppError(t('Прошлый запрос принят, а новый не отправлен. Нажмите ещё раз, если нужны оба'))
    }
    // Replies get lost where lists are slow, too. Without the list nobody could tell then whether the order was made.
    const stood = idsOf(known?.(request) ?? (await ifSoon(find(request), 5000)))
    try {
      return await create(request)
    } catch (error) {
      if (outcomeOf(error) !== 'unknown') throw error
      open = { request, before: stood }
      const made = await findMade(open)
      if (!made) return tellDoubt(error)
      open = undefined
      return made
    }
  }
}
