import { expect, test } from 'vitest'
import { amountOf, priceTimes } from './figures'

test.each([
  [undefined, undefined],
  [{ price_month: 60 }, undefined],
  [{ price_day: 0 }, 0],
  [{ price_day: 2 }, 6],
])('three nodes at %o each cost %s a day', (price, amount) =>
  expect(amountOf(priceTimes(price, 3), false)).toBe(amount),
)
