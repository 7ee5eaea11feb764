/*
 * Checks totpCode at three fixed moments, written in seconds and multiplied into the milliseconds
 * it expects.
 */
import { expect, test } from 'vitest'
import { totpCode } from './totp'

test('codes are those of an authenticator app', () => {
  const secret = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ'
  expect([59, 1_111_111_109, 20_000_000_000].map((seconds) => totpCode(secret, seconds * 1000))).toEqual([
    '287082',
    '081804',
    '353130',
  ])
})
