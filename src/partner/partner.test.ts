import { describe, expect, it } from 'vitest'
import { outsideLink } from './common/helpers'
import { describeTransaction, validateSiteAddress } from './models'
import { floorToKopecks, mapPayoutOrder, payoutAmountOf, validatePayoutAmount } from './payouts/payoutModels'
import { abbreviateAxisNumber, lastMonths, toSeries } from './statistics/charts'

describe('payouts', () => {
  it.each([
    ['self', 1000, false, 1000],
    ['bank', 1000, false, 669.23],
    ['bank', 130, false, 87],
    ['bank', 100.29, true, 100.29],
    ['yandex', 1000, false, 651],
    ['yandex', 1028, true, 1000],
  ] as const)('%s, %d, organisation %s: %d arrives', (kind, amount, isOrganization, arrives) => {
    expect(payoutAmountOf({ kind, amount, referral: '' }, isOrganization)).toBe(arrives)
  })

  it('offers no more than the balance, in whole kopecks', () => {
    expect([0.1 + 0.2, 0.29, 10.999].map(floorToKopecks)).toEqual([0.3, 0.29, 10.99])
  })

  it.each([
    [['10', '10.5', '10,50', '10.', ' 10'], true],
    [['', '0', '-5', 'abc'], 'Неверно указана сумма'],
    [['10.555', '1e3', '1,500'], 'Введите сумму в формате 0.00'],
  ])('judges %j', (typed, verdict) => {
    for (const text of typed) expect(validatePayoutAmount(text)).toBe(verdict)
  })

  it('reads an order of which nothing is told', () => {
    expect(mapPayoutOrder({})).toMatchObject({
      statusPretty: 'отменен',
      typePretty: 'Банковский перевод',
      description: '',
    })
  })
})

it.each([
  [{}, 'Проведен автоматически'],
  [{ type: 'DEL', operation: 'BONUS' }, 'Оплата доп. услуг'],
  [{ type: 'ADD', operation: 'PARKING' }, 'Платеж не зачислен'],
  [{ type: 'HOLD', operation: 'VPS' }, 'Обрабатывается вручную'],
  [{ type: 'BUFFER', operation: 'DOMAIN' }, ''],
] as const)('describes the transaction %j', (transaction, text) => expect(describeTransaction(transaction)).toBe(text))

it('takes the addresses of sites, and of no pages', () => {
  const typed = ['example.org', 'http://пример.рф/', 'a.b', 'example.org/page', 'ёлка.рф', 'HTTP://example.org']
  expect(typed.filter((address) => validateSiteAddress(address) === true)).toEqual(typed.slice(0, 2))
})

it('links only to whole web addresses', () => {
  expect(['https://a.example/', 'javascript:alert(1)', '/logout', '//a.example', ''].filter(outsideLink)).toEqual([
    'https://a.example/',
  ])
})

describe('charts', () => {
  it('abbreviates the axis', () => {
    expect([999, 1500, 2000, 1_000_000, 1_250_000, -1500].map(abbreviateAxisNumber).join(' ')).toBe(
      '999 1.5K 2K 1M 1.3M -1.5K',
    )
  })

  it('runs over the whole period', () => {
    const period = lastMonths(1, new Date(2025, 2, 31, 15))
    const days = toSeries([{ date: '2025-03-07', value: 4 }], period).map(({ x, y }) => [new Date(x).getDate(), y])
    expect(days).toEqual([
      [3, null],
      [7, 4],
      [31, null],
    ])
  })
})
