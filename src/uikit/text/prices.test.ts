import { expect, test } from 'vitest'
import { addPrices, formatPrice, multiplyPrice, toPrice } from './prices'

test.each([
  ['named', '12.5', '25 ₽'],
  ['free', 0, '0 ₽'],
  ['not named', undefined, 'Цена неизвестна'],
  ['empty', ' ', 'Цена неизвестна'],
  ['no number', '—', 'Цена неизвестна'],
])('what is counted with a price that is %s', (_, sent, total) => {
  const price = multiplyPrice(toPrice(sent), 2)
  expect(formatPrice(addPrices([0, price]), { trailingZero: false }).replace(/\s/g, ' ')).toBe(total)
})
