import { expect, test } from 'vitest'
import type { Country, Currency, PaymentType } from '@/service-definitions/payment.v1'
import { adjustPaymentMethods, mapPaymentMethod } from '../paymentModels'
import { parseBonus } from './bonus'
import { getMethodLink, groupMethods } from './methodGroups'

const methods = (...kinds: [PaymentType, Country, Currency?][]) =>
  adjustPaymentMethods(kinds.map(([type, country, currency]) => ({ type, country, currency }))).map((m) =>
    mapPaymentMethod(m, (text) => text),
  )

test('each country has its own order, and the own country comes first', () => {
  const all = methods(
    ['ROBOKASSA', 'RU'],
    ['PAYKEEPER', 'RU'],
    ['LINKED_CARD', 'RU'],
    ['BILL', 'RU'],
    ['YANDEX_CARD', 'RU'],
    ['YANDEX_CARD', 'UA'],
    ['BILL', 'UA'],
    ['ROBOKASSA', 'OTHER'],
    ['PAYSELECTION', 'OTHER', 'KZT'],
  )
  const links = (isUkrainian: boolean) =>
    groupMethods(all, isUkrainian).map((group) => group.methods.map((method) => getMethodLink(method, all)))
  const russian = ['sbp', 'bill', 'card', 'robokassa'].map((type) => `/pay/ru/type/${type}`)
  const others = Array(3).fill('/pay/other/type/robokassa') // also the cards, in whatever currency
  const ukrainian = ['bill', 'card'].map((type) => `/pay/ua/type/${type}`)
  expect(links(false)).toEqual([russian, others, ukrainian])
  expect(links(true)).toEqual([ukrainian, others, russian])

  const [card] = methods(['PAYSELECTION', 'OTHER', 'KZT'])
  expect(getMethodLink(card!, [card!]), 'no Robokassa').toBe('/pay/other/type/payselection')
})

test.each([
  ['5', 5],
  ['12.5', 12.5],
  ['99.99', 99.99],
  ['100', 100],
  ['100.5', undefined],
  ['123', undefined],
  ['5,5', undefined],
  ['', undefined],
  [['5', '6'], undefined],
])('bonus %o', (bonus, percent) => expect(parseBonus(bonus)).toBe(percent))
