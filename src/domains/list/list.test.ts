import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DomainRecord } from '@/service-definitions/domains.legacy'
import { toDomain } from '../domainModel'
import { renewalTerms } from '../renewal/renewalTerms'
import { canTransfer } from './domainFacts'
import { expiryView } from './expiryView'
import { inDefaultOrder } from './listRules'
import { annulmentText } from './statuses'

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-03-01T23:30+03:00') }))
afterEach(() => void vi.useRealTimers())

const domain = (fqdn: string, facts: Partial<DomainRecord> = {}) => toDomain({ id: 1, fqdn, ...facts })
const zone = { name: 'ru', max_period: 10, transfer_available: true, zone_price: [{ currency: 'RUR' as const }] }
const available = (date_expire: string, period = 1) =>
  ({ date_expire, renew_availability: { status: 'available', period } }) as const

test('the default order: confirmations, dates, the own registrar, no date, technical names', () => {
  const ordered = [
    domain('token.ru', { access_token: 'x', date_expire: '2030-01-01' }),
    domain('expired.ru', { date_expire: '2025-01-01' }),
    domain('own.ru', { date_expire: '2027-01-01', registrar: 'zorun' }),
    domain('other.ru', { date_expire: '2027-01-01', registrar: 'directi' }),
    domain('undated.ru'),
    domain('technical.ru', { is_zorun: true, registrar: 'zorun' }),
  ]
  expect(inDefaultOrder(ordered.toReversed())).toEqual(ordered)
})

test.each([
  ['a.com', available('2026-05-30', 5), undefined, 'Доступно продление на несколько лет', true],
  ['a.com', available('2026-03-31', 5), 'text-warning', 'Домен можно продлить', true],
  ['a.ru', available('2026-03-01'), 'text-warning', 'Домен можно продлить', true],
  ['a.ru', available('2026-02-28'), 'text-error', 'Домен истек!', true],
  ['a.ru', { ...available('2026-03-31'), inStopList: true }, 'text-warning', undefined, false],
  ['a.ru', { ...available('2026-03-31'), is_our: true, renew_order_status: 'new' }, 'text-warning', undefined, false],
  [
    'a.ru',
    { date_expire: '2026-02-01', renew_availability: { status: 'prohibited' } },
    'text-error',
    'Домен с ограничениями. Для продления обратитесь в поддержку',
    false,
  ],
] as const)('the expiry of %s %j', (fqdn, facts, color, tooltip, renews) => {
  expect(expiryView(domain(fqdn, facts), zone)).toEqual({ color, tooltip, renews })
  expect(expiryView(domain(fqdn, facts), { ...zone, zone_price: [] }).renews).toBe(false)
})

test.each([
  ['a.ru', { registrar: 'r01' }, true],
  ['a.com', { registrar: 'r01' }, false],
  ['а.рф', { registrar: 'zorun' }, false],
  ['а.рф', { registrar: 'other', whois_registrar: 'ZORUN_RF' }, false],
  ['a.ru', { transfer_status: 'validation' }, false],
  ['a.ru', { transfer_status: 'error' }, true],
  ['a.ru', { register_order_stage: 'PAYMENT' }, false],
  ['a.com', { registered: false }, false],
] as const)('%s %j can be transferred: %s', (fqdn, facts, can) => {
  expect(canTransfer(domain(fqdn, facts), zone)).toBe(can)
})

test.each([
  ['a.ru', available('2026-03-20'), 10, 9, 9, '20.03.2027'],
  ['a.ru', available('2024-03-20'), 10, 10, 10, '20.03.2025'],
  ['a.ru', available('2026-03-20'), 1, 0, undefined, '20.03.2027'],
  ['a.com', available('2026-03-20'), 10, 0, 1, '20.03.2027'],
  ['a.com', available('2026-03-20', 5), 1, 5, 5, '20.03.2027'],
])('the renewal periods of %s %j in a zone of %i years', (fqdn, facts, max_period, choices, warned, date) => {
  const terms = renewalTerms(domain(fqdn, facts), { ...zone, max_period })
  expect(terms).toMatchObject({ firstPeriod: 1, periods: { length: choices }, transferDate: date })
  expect([1, ...terms.periods].find(terms.isMaxTerm)).toBe(warned)
})

test('the reason of an annulment is tidied', () => {
  const order_comment = ' Нет данных , увы .\n\n\nДеньги возвращены '
  expect(annulmentText(domain('a.ru', { order_comment }))).toBe('Аннулировано\n\nНет данных, увы.\nДеньги возвращены')
})
