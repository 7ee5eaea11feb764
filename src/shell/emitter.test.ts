import { expect, test, vi } from 'vitest'
import { useEmitter } from './emitter'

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
