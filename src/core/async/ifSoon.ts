import { ref } from 'vue'
import { outcomeOf } from '../changes/outcome'
import { GlobalErrorHandler } from '../errors/errorHandler'

/** In ms. For a read that may speak against an order, even on a slow line: `ifSoon(reading, slowLine)`. */
export const slowLine = 10_000

/**
 * For what a page or an order can do without, such as a count, a hint, a picture: `await ifSoon(store.loadCount())`. It
 * gives nothing when that fails or takes longer; its own place then says that it is missing. What comes later still counts.
 * Only the end of the session is thrown on.
 */
export async function ifSoon<Value>(reading: Promise<Value>, patience = 1500): Promise<Value | undefined> {
  let timer: ReturnType<typeof setInterval> | undefined
  let isOver = false
  // Counted second by second: a single timer would have run out when a phone wakes up, just before the answer arrives.
  let steps = Math.ceil(patience / 1000)
  const late = new Promise<undefined>((resolve) => {
    timer = setInterval(() => --steps || resolve(undefined), patience / steps)
  })
  const own = reading.catch((error: unknown) => {
    if (isOver) GlobalErrorHandler.handleIfThrowable(error)
    else if (outcomeOf(error) === 'left') throw error
    return undefined
  })
  return Promise.race([own, late]).finally(() => {
    isOver = true
    clearInterval(timer)
  })
}

/**
 * For a page whose parts load and fail each in its place: `const isOpen = soonTogether(prices.load(), keys.load())`. They
 * appear at once, so nothing moves under a finger, unless one of them is slow.
 */
export function soonTogether(...readings: Promise<unknown>[]) {
  const isOpen = ref(false)
  void Promise.all(readings.map((reading) => ifSoon(reading))).then(() => (isOpen.value = true))
  return isOpen
}
