import { expect, test } from 'vitest'
import { formatCloudPrice } from './prices'

test.each<[...Parameters<typeof formatCloudPrice>, string]>([
  [0.07, 'hour', 2, '0,07 ₽'],
  [0.5431, 'hour', 0, '0,55 ₽'],
  [2, 'hour', 2, '2,00 ₽'],
  [1200, 'month', 2, '1 200 ₽'],
  [150.5, 'day', 2, '150,50 ₽'],
  [0.1 * 3 * 10, 'day', 2, '3 ₽'],
  [16.6, 'day', 0, '17 ₽'],
  [undefined, 'day', 2, 'Цена неизвестна'],
])('%s a %s', (amount, period, fraction, text) =>
  expect(formatCloudPrice(amount, period, fraction).replace(/\s/g, ' ')).toBe(text),
)
