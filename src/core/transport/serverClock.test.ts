import { afterEach, expect, test, vi } from 'vitest'
import { isMadeSince, readServerClock, serverNow } from './serverClock'

afterEach(() => vi.useRealTimers())

// The order left at 12:00 UTC and the list came 20 seconds later, on a device whose clock is 5 hours behind.
test.each([
  ['2026-03-10T12:00:04Z', true],
  ['2026-03-10T12:00:04', true],
  ['2026-03-10 15:00:04', true],
  ['2026-03-10T15:00:04+03:00', true],
  ['2026-03-10T11:50:00.123Z', false],
  ['2026-03-10 14:50:00', false],
  ['2026-03-10T15:00:04Z', false],
  ['2026-03-10', undefined],
  ['', undefined],
])('a record of %j is new: %s', (time, isNew) => {
  vi.useFakeTimers({ now: Date.parse('2026-03-10T07:00:00Z') })
  readServerClock(new Headers({ date: 'Tue, 10 Mar 2026 12:00:00 GMT' }))
  const pressed = serverNow()
  vi.advanceTimersByTime(20_000)
  expect(isMadeSince(pressed, time)).toBe(isNew)
})
