import { getCurrentInstance, markRaw, onActivated, onDeactivated, onScopeDispose, shallowReactive } from 'vue'
import type { RequestOptions } from '@/service-definitions/request'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { AppError, createAbortError } from '../errors/errors'
import { t } from '../text/i18n'
import { readPatience } from '../transport/http'
import { knownThenFresh } from '../transport/knownThenFresh'
import { freshReadOptions, lookUpOptions, noInvalidateOptions } from '../transport/requestPresets'
import { ifSoon } from '../async/ifSoon'
import { onReturn } from '../async/onReturn'
import { isAllGone } from './edits'
import { outcomeOf } from './outcome'

export interface ResourceOptions<Data, Key> {
  /** What `data` is while nothing is loaded. */
  empty: () => Data
  /** Only asks and writes nothing. Hand `options` to every request: they go past the cache and cancel it. */
  read: (options: RequestOptions, key: Key) => Promise<Data>
  /** The first load shows what an earlier visit has left in the cache, until the back end has answered. */
  showsKnownFirst?: boolean
  /** For a list whose key is its filter or page: the rows of the last key stay until the new ones are there. */
  keepsDataBetweenKeys?: boolean
  /** A failed reload counts like a failed first load: for data that must not stand there out of date. */
  forgetsOnFailure?: boolean
  /** A failure stands until something has come, not until the next question: for what is polled every few seconds. */
  keepsFailure?: boolean
}

interface ChangeOptions<Data, Key, Reply> {
  /** The key that is changed, where the resource may hold another one by now, or none. */
  key?: Key
  /** The data with the change in it, as a new value. A load in between may have brought the change already. */
  show?: (data: Data, reply: Reply) => Data
  /** Loads anew before the change ends; by default when there is no `show`. */
  reload?: boolean
}

/**
 * Something that the back end keeps and screens show: a list, a record. A store makes it with `topic.resource`; its use
 * is shown in `session/topicStore.ts`.
 *
 * What is no longer wanted (another key was loaded, the customer has left) fails with an abort error, which is shown
 * nowhere: the code behind its `await` does not run.
 */
export interface Resource<Data, Key = void> {
  /** Replaced, never changed in place. */
  readonly data: Data
  /** The key that `data` belongs to. */
  readonly key: Key | undefined
  /** Exactly one of these three holds. A reload, running or failed, leaves it loaded, but see `forgetsOnFailure`. */
  readonly isLoading: boolean
  readonly isLoaded: boolean
  readonly hasFailed: boolean
  /** The last reload has failed: the data are those of an earlier one. */
  readonly isOutdated: boolean
  /** A load runs, the first or a later one. */
  readonly isFetching: boolean
  /**
   * Asks the back end, or joins the load that runs; ends when `data` is true. Also the way to retry. A kept-alive page that
   * loads it in its set-up shows it anew each time it returns; a store's list is also read anew when the customer comes
   * back to a page that has stood there for a while.
   */
  load(key: Key): Promise<Data>
  /** The same, unless it is loaded. */
  ensure(key: Key): Promise<Data>
  /** The same, unless it was read within the last two minutes: for what an order looks at, such as its price. */
  ensureFresh(key: Key): Promise<Data>
  /** It has changed elsewhere (a live event): loads anew if anybody has loaded it, and fails without a word. */
  refresh(): Promise<void>
  /** The same where the news itself tells what has changed: nothing is asked, unless a load is on its way. */
  update(show: (data: Data) => Data): void
  /**
   * Sends a change and shows it, in every tab. `send` throws what is refused; after any failure the data are read anew. A
   * failed reload is told by itself.
   */
  change<Reply>(send: () => Promise<Reply>, options?: ChangeOptions<Data, Key, Reply>): Promise<Reply>
  /**
   * A change that sends a whole record: `save` gets the newest, read just before, when no other change is on its way. If
   * nothing is left there of what the screen shows, nothing is sent: the customer sees it and presses again. `read` must give
   * the record whole: what it leaves out would be deleted.
   */
  edit<Reply>(
    save: (newest: Data, key: Key) => Promise<Reply>,
    options?: ChangeOptions<Data, Key, Reply>,
  ): Promise<Reply>
  /** The data as the back end has them now. Nothing is shown, and no earlier request is joined. */
  readNewest(key: Key): Promise<Data>
  /** The same for a proof that something is gone or done: an empty reply proves nothing, and fails. */
  lookUp(key: Key): Promise<Data>
  /** Empties it and drops all that is on its way. */
  reset(): void
}

/** Only the reload has failed. If the change itself seemed to have failed, the customer would make it again. */
function tellFailedReload(error: unknown) {
  const message = t('Запрос выполнен, но обновить данные не удалось. Перезагрузите страницу')
  GlobalErrorHandler.handleError(outcomeOf(error) === 'left' ? error : new AppError(message))
}

/** In ms. An older list is read anew when the customer comes back to the page: he would take it for today's. */
const longestTrusted = 600_000
/** In ms. An older price is read again before an order. */
const longestFresh = 120_000

const isSameKey = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

function deferred<Value>() {
  let ends!: { resolve(value: Value): void; reject(error: unknown): void }
  const promise = new Promise<Value>((resolve, reject) => (ends = { resolve, reject }))
  return { promise, ...ends }
}

export function createResource<Data, Key = void>(
  { empty, read, showsKnownFirst, keepsDataBetweenKeys, forgetsOnFailure, keepsFailure }: ResourceOptions<Data, Key>,
  tellOtherTabs?: () => void,
): Resource<Data, Key> {
  const initial = () => ({
    data: empty(),
    key: undefined as Key | undefined,
    status: 'idle' as 'idle' | 'loading' | 'loaded' | 'failed',
    isOutdated: false,
    isFetching: false,
  })
  const state = shallowReactive(initial())
  const holds = (key: Key | undefined) => state.status !== 'idle' && isSameKey(key, state.key)

  let request: AbortController | undefined
  /** Outlives a request that a change has overtaken: its callers get the answer to the next one. */
  let waiting: ReturnType<typeof deferred<Data>> | undefined
  /**
   * The changes on their way. An edit waits for them: it would send the record as it was without them. One that gets no answer
   * may be of another record, and holds it up no longer than a read can take.
   */
  let changes: Promise<unknown> = Promise.resolve()
  let resets = 0
  let loadedAt = 0

  function endLoad() {
    const ended = waiting
    request?.abort()
    request = waiting = undefined
    state.isFetching = false
    return ended
  }

  function ask({ mayShowKnown = false } = {}) {
    request?.abort()
    const { signal } = (request = new AbortController())
    const readOnce = async (options: RequestOptions) =>
      read({ ...noInvalidateOptions(), ...options, signal }, state.key as Key)
    const apply = (data: Data) => void (signal.aborted || Object.assign(state, { data, status: 'loaded' }))
    const { promise } = (waiting ??= deferred<Data>())
    Object.assign(state, { isFetching: true, isOutdated: false })
    if (state.status === 'idle' || (state.status === 'failed' && !keepsFailure)) state.status = 'loading'

    const reading = mayShowKnown ? knownThenFresh(readOnce, apply) : readOnce(freshReadOptions()).then(apply)
    reading.then(
      () => {
        if (signal.aborted) return
        loadedAt = Date.now()
        endLoad()?.resolve(state.data)
      },
      (error: unknown) => {
        if (signal.aborted) return
        if (state.status !== 'loaded' || forgetsOnFailure) Object.assign(state, { data: empty(), status: 'failed' })
        else state.isOutdated = true
        endLoad()?.reject(error)
      },
    )
    return promise
  }

  const followedPages = new WeakSet<object>()
  function reloadWhenShownAgain() {
    const page = getCurrentInstance()
    if (!page || followedPages.has(page)) return
    followedPages.add(page)
    const reload = () => void load(state.key as Key).catch(GlobalErrorHandler.handleIfThrowable)
    let wasHidden = false
    onDeactivated(() => (wasHidden = true))
    onActivated(() => {
      if (wasHidden && state.status !== 'idle') reload()
      wasHidden = false
    })
    // Only a store's resource. Not with `forgetsOnFailure`: right after a laptop wakes up there is often no network, and the
    // failed reload would empty the page.
    if (!tellOtherTabs || forgetsOnFailure) return
    const isOld = () => state.status === 'loaded' && Date.now() - loadedAt > longestTrusted
    onScopeDispose(onReturn(() => wasHidden || !isOld() || reload()))
  }

  function load(key: Key) {
    reloadWhenShownAgain()
    if (holds(key)) return waiting?.promise ?? ask()
    endLoad()?.reject(createAbortError())
    // A copy: the caller may go on changing its filter.
    state.key = typeof key === 'object' ? JSON.parse(JSON.stringify(key)) : key
    state.status = 'loading'
    if (!keepsDataBetweenKeys) state.data = empty()
    return ask({ mayShowKnown: showsKnownFirst })
  }

  async function refresh() {
    if (state.status === 'idle') return
    await ask().catch(GlobalErrorHandler.handleIfThrowable)
  }

  const readNewest = (key: Key) => read({ ...freshReadOptions(), share: false }, key)
  const lookUp = (key: Key) => read(lookUpOptions(), key)

  /** Notes for which customer and key a change is meant. */
  function beginChange(key = state.key as Key) {
    const resetsBefore = resets
    function dropIfLeft() {
      if (resets !== resetsBefore) throw createAbortError()
    }

    async function run<Reply>(
      send: () => Promise<Reply>,
      { show, reload = !show }: Omit<ChangeOptions<Data, Key, Reply>, 'key'> = {},
    ) {
      const reply = await send().catch((error: unknown) => {
        dropIfLeft()
        tellOtherTabs?.()
        void refresh() // it may have been done, and what is refused has often changed elsewhere
        throw error
      })
      dropIfLeft()
      tellOtherTabs?.()
      if (show && holds(key) && state.status === 'loaded') state.data = show(state.data, reply)
      if (reload && state.status !== 'idle') await ask().catch(tellFailedReload)
      else if (waiting || !holds(key)) void refresh() // a load that began before the change doesn't have it
      dropIfLeft()
      return reply
    }
    return { key, dropIfLeft, run }
  }

  return markRaw<Resource<Data, Key>>({
    get data() {
      return state.data
    },
    get key() {
      return state.key
    },
    get isLoading() {
      return state.status === 'idle' || state.status === 'loading'
    },
    get isLoaded() {
      return state.status === 'loaded'
    },
    get hasFailed() {
      return state.status === 'failed'
    },
    get isOutdated() {
      return state.isOutdated
    },
    get isFetching() {
      return state.isFetching
    },
    load,
    async ensure(key) {
      reloadWhenShownAgain()
      return holds(key) && state.status === 'loaded' ? state.data : load(key)
    },
    async ensureFresh(key) {
      const isFresh = holds(key) && state.status === 'loaded' && !state.isOutdated && !waiting
      return isFresh && Date.now() - loadedAt < longestFresh ? state.data : load(key)
    },
    refresh,
    update(show) {
      if (state.status === 'loaded') state.data = show(state.data)
      if (waiting) void refresh()
    },
    change(send, options) {
      const changed = beginChange(options?.key).run(send, options)
      const earlier = changes
      const over = changed.catch(() => {})
      changes = ifSoon(over, readPatience).then(() => earlier)
      return changed
    },
    edit(save, options) {
      const { key, dropIfLeft, run } = beginChange(options?.key)
      const saved = changes.then(async () => {
        dropIfLeft()
        const newest = await readNewest(key).finally(dropIfLeft)
        if (holds(key) && state.status === 'loaded' && isAllGone(state.data, newest)) {
          state.data = newest
          throw new AppError(t('Данные изменились, и запрос не отправлен. Проверьте их и повторите'))
        }
        return run(() => save(newest, key), options)
      })
      changes = saved.catch(() => {})
      return saved
    },
    readNewest,
    lookUp,
    reset() {
      resets++
      changes = Promise.resolve()
      endLoad()?.reject(createAbortError())
      Object.assign(state, initial())
    },
  })
}
