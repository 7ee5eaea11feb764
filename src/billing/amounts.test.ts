import { expect, test } from 'vitest'
import { checkAmount, convertRoubles, getNeededAmount } from './amounts'

test.each([
  [{ cost: 250.4 }, 100, 251],
  [{ cost: 3 }, 0, 10],
  [{ cost: 0 }, 0, 10],
  [{ neededBalance: 1000 }, 300.5, 700],
  [{ neededBalance: 500 }, -93, 593],
  [{ neededBalance: 100.3 }, 0.3, 100], // 99.99999999999999 + a rounding error must not ask for a rouble more
  [{ neededBalance: 100 }, 5000, 100],
  [{ neededBalance: 0 }, 5000, 10],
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

test.each([
  ['PAYSELECTION', 'RUB', '12.5', 'Допускаются только целые числа'],
  ['BILL', 'RUB', '12.5', true],
  ['BILL', 'RUB', '12.345', 'Введите сумму в формате 0.00'],
  ['BILL', 'RUB', '1 200,50', true],
  ['PAYSELECTION', 'RUB', '1e3', 'Допускаются только целые числа'],
  ['PAYSELECTION', 'RUB', null, 'Допускаются только целые числа'],
  ['PAYSELECTION', 'RUB', '-5', 'Минимальный размер платежа - 10 ₽'],
  ['PAYSELECTION', 'KZT', '99', 'Минимальный размер платежа - 100 ₸'],
  ['PAYSELECTION', 'RUB', '1 500 ₽', true],
  ['PAYSELECTION', 'KZT', '1 500 ₽', 'Укажите сумму в ₸'],
  ['PAYSELECTION', 'RUB', '999999', true],
  ['PAYSELECTION', 'RUB', '1000000', 'Максимальный размер платежа - 999 999 ₽'],
  ['BILL', 'USD', '10555', true],
  ['BILL', 'USD', '10555.01', 'Максимальный размер платежа - 10 555 $'],
] as const)('%s in %s: %s', (type, currency, text, verdict) => {
  const said = checkAmount(text, { type }, currency, { USD: 90 })
  expect(typeof said === 'string' ? said.replaceAll('\u00A0', ' ') : said).toBe(verdict)
})
