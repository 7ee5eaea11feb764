import { expect, test } from 'vitest'
import { addPrices, formatPrice, multiplyPrice, priceIn, toPrice } from './prices'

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

test.each([
  [{}, 0],
  [{ price_day: '1.5' }, 1.5],
  [{ price_day: '' }, undefined],
  [undefined, undefined],
])('the price that %o holds is %s', (record, price) => expect(priceIn(record, 'price_day')).toBe(price))
