import { expect, test } from 'vitest'
import { createAbortError, NetworkRequestError } from '../errors/errors'
import { ifSoon } from './ifSoon'

test('what can be done without holds nobody up and fails alone', async () => {
  expect(await ifSoon(Promise.resolve(3))).toBe(3)
  expect(await ifSoon(new Promise(() => {}), 5)).toBeUndefined()
  expect(await ifSoon(Promise.reject(new NetworkRequestError()))).toBeUndefined()
  await expect(ifSoon(Promise.reject(createAbortError()))).rejects.toThrow()
})
