import { expect, test, vi } from 'vitest'
import { createAbortError, NetworkRequestError } from '../errors/errors'
import { ifSoon, slowLine } from './ifSoon'

test('what can be done without holds nobody up and fails alone', async () => {
  expect(await ifSoon(Promise.resolve(3))).toBe(3)
  expect(await ifSoon(new Promise(() => {}), 5)).toBeUndefined()
  expect(await ifSoon(Promise.reject(new NetworkRequestError()))).toBeUndefined()
  await expect(ifSoon(Promise.reject(createAbortError()))).rejects.toThrow()
})

test('a phone that has slept through the wait still hears the answer', async () => {
  vi.useFakeTimers()
  let answer!: (value: number) => void
  const waiting = ifSoon(new Promise<number>((resolve) => (answer = resolve)), slowLine)
  vi.advanceTimersToNextTimer() // however long it has slept, an interval is due once
  answer(3)
  expect(await waiting).toBe(3)
  vi.useRealTimers()
})
