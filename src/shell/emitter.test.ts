import { expect, test, vi } from 'vitest'
import { missedEvents, useEmitter } from './emitter'

test('a browser that refuses the lock is not asked again', async () => {
  const request = vi.fn(async (): Promise<void> => {
    // Answered by promises alone, an endless retry would never let this test fail.
    if (request.mock.calls.length > 20) await new Promise(() => {})
    throw new DOMException('The page is no longer active', 'InvalidStateError')
  })
  vi.stubGlobal('navigator', { locks: { request } })
  useEmitter().start()
  await new Promise((resolve) => setTimeout(resolve))
  expect(request).toHaveBeenCalledTimes(1)
})

test('a tab that was hidden for a while asks anew when it is seen, after a glance aside it does not', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const listener = vi.fn()
  useEmitter().on(listener)
  const state = vi.spyOn(document, 'visibilityState', 'get')
  for (const hidden of [2_000, 60_000]) {
    for (const now of ['hidden', 'visible'] as const) {
      state.mockReturnValue(now)
      document.dispatchEvent(new Event('visibilitychange'))
      vi.advanceTimersByTime(hidden)
    }
  }
  expect(listener.mock.calls).toEqual([[{ name: missedEvents, payload: undefined }]])
  vi.useRealTimers()
})

test('where no connection comes, the pages ask every 30 seconds', async () => {
  vi.useFakeTimers()
  const listener = vi.fn()
  useEmitter().on(listener)
  useEmitter().stop()
  useEmitter().start()
  vi.advanceTimersByTime(61_000)
  expect(listener).toHaveBeenCalledTimes(2)
  document.cookie = 'emitter_active=1; path=/'
  vi.advanceTimersByTime(60_000)
  expect(listener).toHaveBeenCalledTimes(2)
  useEmitter().stop()
  vi.useRealTimers()
})
