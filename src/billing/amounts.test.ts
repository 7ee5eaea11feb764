import { expect, test } from 'vitest'
import { convertRoubles, getNeededAmount } from './amounts'

test.each([
  [{ cost: 250.4 }, 100, 251],
  [{ cost: 3 }, 0, 10],
  [{ cost: 0 }, 0, 10],
  [{ neededBalance: 1000 }, 300.5, 700],
  [{ neededBalance: 500 }, -93, 593],
  [{ neededBalance: 100.3 }, 0.3, 100], // 99.99999999999999 + a rounding error must not ask for a rouble more
  [{ neededBalance: 100 }, 5000, 10],
])('for %o with %d on the account it takes %d', (needed, balance, amount) => {
  expect(getNeededAmount(needed, balance)).toBe(amount)
})

test.each([
  [100, 'RUB', 0, 100],
  [100, 'UAH', 0, 40],
  [57, 'EUR', 0, 100],
  [100, 'USD', 0, 2],
  [100, 'USD', 2, 1.09],
  [100, 'KZT', 0, undefined],
] as const)('%d roubles in %s', (roubles, currency, fraction, amount) => {
  expect(convertRoubles(roubles, currency, { UAH: 2.5, EUR: 0.57, USD: 92.5 }, fraction)).toBe(amount)
})
