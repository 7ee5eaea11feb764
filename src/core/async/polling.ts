import { markRaw, ref, toValue, type MaybeRefOrGetter } from 'vue'
import type { RequestOptions } from '@/service-definitions/request'
import { GlobalErrorHandler } from '../errors/errorHandler'
import { isAbortError } from '../errors/errors'
import { freshReadOptions } from '../transport/requestPresets'
import { onReturn } from './onReturn'

export interface PollingOptions<Reply> {
  /** Only asks. Hand `options` to the request: they go past the cache, leave it as it is, and cancel. Or `list.load()`. */
  ask: (options: RequestOptions) => Promise<Reply>
  /** Writes. Never called with a reply that comes after the stop. */
  apply?: (reply: Reply) => void
  /** Milliseconds from a reply to the next request. */
  interval: MaybeRefOrGetter<number>
  /** The reply after which there is nothing more to wait for. */
  until?: (reply: Reply) => boolean
  /** The first request too comes only after the interval. */
  waitsFirst?: boolean
  /** Milliseconds from the start after which nothing is asked any more. */
  timeLimit?: number
}

export interface Polling {
  readonly isActive: boolean
  /** Begins anew, dropping a request on its way. Ends with the first round and never fails. */
  start(): Promise<void>
  stop(): void
}

/** Failures make the pauses longer, up to this. */
const longestPause = 60_000

/**
 * Asks again and again, one request at a time. A screen takes it as `usePolling`, a store as `topic.polling`. What runs at
 * the provider runs on while the customer is in a tunnel: only the end of the session ends it, no other failure.
 */
export function createPolling<Reply>(options: PollingOptions<Reply>): Polling {
  const { ask, apply, interval, until, waitsFirst, timeLimit = Infinity } = options
  const isActive = ref(false)
  let running: AbortController | undefined
  let endPause = () => {}
  let deadline = 0
  let failures = 0

  function stop() {
    running?.abort()
    endPause()
    isActive.value = false
  }

  function wait(signal: AbortSignal) {
    const usual = toValue(interval)
    const pause = Math.max(usual, Math.min(usual * 2 ** failures, longestPause))
    if (Date.now() + pause >= deadline) return stop()
    const timer = setTimeout(() => void round(signal), pause)
    // A timer stands still while a laptop sleeps: who returns after the pause, or after a failure, doesn't wait for it.
    const dueAt = failures ? 0 : Date.now() + pause
    const forget = onReturn(() => Date.now() >= dueAt && round(signal))
    endPause = () => {
      clearTimeout(timer)
      forget()
    }
  }

  async function round(signal: AbortSignal) {
    endPause()
    try {
      const reply = await ask({ ...freshReadOptions(), signal })
      if (signal.aborted) return
      failures = 0
      apply?.(reply)
      if (!signal.aborted && until?.(reply)) stop()
    } catch (error) {
      if (signal.aborted) return
      if (GlobalErrorHandler.isThrowable(error)) {
        stop()
        GlobalErrorHandler.handleError(error)
      }
      // Called off because the list now shows another page: that is no failure.
      if (!isAbortError(error)) failures++
    }
    if (!signal.aborted) wait(signal)
  }

  return markRaw({
    get isActive() {
      return isActive.value
    },
    async start() {
      stop()
      const { signal } = (running = new AbortController())
      isActive.value = true
      deadline = Date.now() + timeLimit
      failures = 0
      if (waitsFirst) wait(signal)
      else await round(signal)
    },
    stop,
  })
}
