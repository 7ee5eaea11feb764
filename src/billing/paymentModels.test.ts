import { describe, expect, test } from 'vitest'
import type { Country, Currency, PaymentMethod, PaymentType } from '@/service-definitions/payment.v1'
import {
  adjustPaymentMethods,
  calculateHistoryBalances,
  formatPayerPhone,
  getMaxAmountInCurrency,
  isAllPeriodsFree,
  mapPayers,
  mapPaymentMethod,
  mapPaymentPeriod,
} from './paymentModels'

const method = (type: PaymentType, country?: Country, currency?: Currency): PaymentMethod => ({
  type,
  country,
  currency,
})
const fill = (text: string, values: unknown[] = []) => text.replace('{0}', String(values[0]))

test('cards of other countries go through Robokassa, Ukrainian wallets are not offered', () => {
  const sent = [method('ROBOKASSA', 'OTHER'), method('YANDEX_WALLET', 'UA'), method('YANDEX_WALLET', 'RU')]
  expect(adjustPaymentMethods(sent)).toEqual([
    method('ROBOKASSA', 'OTHER'),
    method('YANDEX_WALLET', 'RU'),
    method('YANDEX_CARD', 'OTHER'),
  ])
  expect(sent).toHaveLength(3)
})

test.each([
  [method('LINKED_CARD', 'RU'), '', 'Привязанная карта ****'],
  [{ ...method('LINKED_CARD'), card: { number: '4417' } }, '', 'Привязанная карта ****4417'],
  [method('PAYSELECTION', 'OTHER'), 'payselection', 'Payselection'],
  [method('PAYSELECTION', 'RU'), 'card', 'Банковская карта'],
  [method('BILL', 'OTHER', 'UAH'), 'bill', 'Безналичный способ (Украина)'],
  [method('BILL', 'OTHER', 'RUB'), 'bill', 'Безналичный способ'],
  [method('PAYKEEPER_ALFA', 'RU'), 'sbp', 'QR-код'],
  [method('PAYBOX', 'RU'), '', ''],
])('%o', (entry, typePath, typePretty) => {
  expect(mapPaymentMethod(entry, fill)).toMatchObject({ typePath, typePretty })
})

test('payers are numbered through, organisations first; unknown fields stay unknown', () => {
  const payers = mapPayers({
    person_payer: [{ name: 'Вера', phone: '89215550110' }],
    org_payer: [{ name: 'А', kpp: '1' }, { name: 'Б' }],
  })
  expect(payers.map(({ id, type, name }) => [id, type, name])).toEqual([
    [1, 'org', 'А'],
    [2, 'org', 'Б'],
    [3, 'person', 'Вера'],
  ])
  expect(payers[2]).toMatchObject({ phone: '89215550110', phonePretty: '+79215550110', address: '' })
  expect(payers[1]).not.toHaveProperty('kpp')
})

test.each([
  ['8 (912) 345-67-89', '+7 (912) 345-67-89'],
  ['+7 912 345 67 89', '+7 912 345 67 89'],
  ['9123456789', '9123456789'],
  [undefined, ''],
])('phone %s', (phone, shown) => expect(formatPayerPhone(phone)).toBe(shown))

describe('periods', () => {
  test('options are summed up by kind, the largest first; what costs nothing is left out', () => {
    const period = mapPaymentPeriod({
      amount: 1000,
      debt: 300,
      daily_option_cost: [
        { name: 'Подсеть', type: 'subnet_29', amount: 50 },
        { name: 'Скидка', type: 'promo_discount', amount: -10 },
        { name: 'Скидка', type: 'promo_discount', amount: -5 },
        { name: 'SSL', type: 'ssl_count', amount: 0 },
        { name: 'PostgreSQL', type: 'service', subtype: 'cloud-postgresql', amount: 400 },
      ],
      option_to_renew: [{ name: 'IP', type: 'dedicated_ip', rate: 100 }],
    })
    expect(period.planOptionsGroups).toEqual([
      { name: 'Облачные базы данных', type: 'cloud-databases', amount: 400 },
      { name: 'Выделенные IP адреса', type: 'ip', amount: 150 },
      { name: 'Скидка', type: 'promo_discount', amount: -15 },
    ])
    expect(period.discount).toEqual({ name: 'Скидка', type: 'promo_discount', amount: -15 })
    expect(period.amountWithoutDebt).toBe(700)
    const free = mapPaymentPeriod({ amount: 0, debt: 0 })
    expect([free.amountWithoutDebt, free.planOptionsGroups]).toEqual([null, []])
  })

  test('an account that pays for nothing has only free periods; no periods are not free ones', () => {
    expect(isAllPeriodsFree([mapPaymentPeriod({ months: 1, plan_cost: 0 })])).toBe(true)
    expect(isAllPeriodsFree([mapPaymentPeriod({ plan_cost: 0 }), mapPaymentPeriod({ plan_cost: 5 })])).toBe(false)
    expect(isAllPeriodsFree([])).toBe(false)
  })
})

test.each([
  ['USD', { USD: 90 }, 10_555],
  ['KZT', { USD: 90 }, 999_999],
  ['RUB', { RUB: 2 }, 999_999],
  [undefined, null, 999_999],
] as const)('at most in %s', (currency, rates, amount) => expect(getMaxAmountInCurrency(currency, rates)).toBe(amount))

test('the balance of a month holds everything that came before', () => {
  const month = (...sums: (number | string)[]) => ({ DATA: sums.map((SUM) => ({ SUM })) })
  const history = calculateHistoryBalances([{ MONTHS: [month('-30')] }, { MONTHS: [month(0.1, 0.2), month('100')] }])
  expect(history.flatMap(({ MONTHS }) => MONTHS)).toMatchObject([
    { SALDO: -30, BALANCE: 70.3 },
    { SALDO: 0.3, BALANCE: 100.3 },
    { SALDO: 100, BALANCE: 100 },
  ])
})
