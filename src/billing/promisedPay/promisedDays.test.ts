import { expect, test } from 'vitest'
import { getPromisedDays } from './promisedDays'

test.each([
  [500, -150, 20, 17],
  [500, 50, 20, 25],
  [100, -150, 20, 0],
  [500, 0, 0, undefined],
])('%d roubles at a balance of %d and %d a day: %s days', (amount, balance, rate, days) => {
  expect(getPromisedDays(amount, balance, rate)).toBe(days)
})
