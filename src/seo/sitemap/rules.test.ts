/*
 * Checks the reduction of addresses to hosts and the figures of an order against fixed times.
 */
import { expect, test } from 'vitest'
import type { Order } from '@/service-definitions/sitemapProtected.v1'
import { formatTimeLeft, orderFigures } from './generation/figures'
import { isSameSite, normalizeSitemapDomain } from './orders'

test('an address is reduced to its host', () => {
  expect(normalizeSitemapDomain(' HTTPS://WWW.Shop .ru,/a/b?c ')).toBe('shop.ru')
  expect(isSameSite('xn--e1afmkfd.xn--p1ai', 'https://www.Пример.рф/')).toBe(true)
})

const created_at = '2026-03-10T10:00:00Z'
const pages = (pages_done: number | string) => ({ progress: { pages_done, pages_total: '1000' } })

// 250 pages in 100 s are 2.5 a second, rounded up to 3, which leaves 750 / 3 = 250 s. 999 of 1000
// would round up to 100 and is held at 99. GENERATING is timed to its last update: 1000 pages in
// 50 s. The completed order took 750 s less a pause of 150, so 10 minutes.
test.each<[Partial<Order>, object]>([
  [
    { status: 'PROCESSING', ...pages('250') },
    { percent: 25, speed: 3, secondsLeft: 250 },
  ],
  [{ status: 'PROCESSING', ...pages(70) }, { percent: 7 }],
  [{ status: 'PROCESSING', ...pages(999) }, { percent: 99 }],
  [
    { status: 'PROCESSING', ...pages('none') },
    { percent: 0, speed: 0, secondsLeft: undefined },
  ],
  [
    { status: 'PROCESSING', ...pages(5), created_at: undefined },
    { speed: 0, secondsLeft: undefined },
  ],
  [
    { status: 'GENERATING', ...pages(1000), updated_at: '2026-03-10T10:00:50Z' },
    { percent: 99, speed: 20 },
  ],
  [
    { status: 'COMPLETED', ...pages(900), updated_at: '2026-03-10T10:12:30Z', seconds_in_pause: '150' },
    { percent: 100, speed: 2, minutesSpent: 10 },
  ],
])('100 seconds after its start, %j shows %j', (order, figures) => {
  // Only the listed figures are compared; the others may have any value.
  expect(orderFigures({ id: '1', created_at, ...order }, Date.parse(created_at) + 100_000)).toMatchObject(figures)
})

test.each([
  [undefined, 'Подсчет...'],
  [30, 'Осталось менее 1 минуты'],
  [250, '5 минут осталось'],
  [61 * 60, 'Осталось более 1 часа'],
  [90 * 60, 'Осталось более 2 часов'],
])('%s seconds left read "%s"', (seconds, text) => {
  // Any white space, such as a non-breaking space, is made plain before the comparison.
  expect(formatTimeLeft(seconds).replace(/\s/g, ' ')).toBe(text)
})
