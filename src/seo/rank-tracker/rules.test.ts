import { expect, test } from 'vitest'
import type { PositionPoint, TrackedDomain } from '@/service-definitions/rankTracker.v1'
import { decodeKeywordFile, parseKeywords } from './common/keywords'
import { pickLocalizedName } from './common/names'
import { keywordPositionChange, latestPosition, shareInTop, summarizeDomain, weeklyMoves } from './common/positions'
import { decodeEntities, isHighlighted } from './snapshot/entries'

/** null: no check that day; a negative position: out of range. */
const days = (positions: (number | null)[]): PositionPoint[] =>
  positions.map((one) => ({ position: Math.abs(one ?? 0), was_tracked: one !== null, out_of_bounds: (one ?? 0) < 0 }))
const keywords = (...histories: (number | null)[][]) =>
  histories.map((history) => ({ keyword_id: '1', positions: days(history) }))

test.each([
  [[3, 5, 8], 5, 'up'],
  [[8, 5, 3], 5, 'down'],
  [[4, 4], 0, 'neutral'],
  [[10.1, 12.346], 2.25, 'up'],
  [[3, null, 8], '—', 'hide'],
  [[3, -8], '—', 'hide'],
  [[0, 8], '—', 'hide'],
  [[3], '—', 'hide'],
])('a keyword at %j has changed by %s, %s', (positions, change, direction) => {
  expect(keywordPositionChange(days(positions))).toEqual({ change, direction })
})

test("a domain's page counts its keywords by the newest day that was checked", () => {
  const words = keywords([null, 5, 9], [25, 20], [60])
  expect([10, 30, 50].map((level) => shareInTop(words, level))).toEqual([33, 67, 67])
  expect(shareInTop([], 10)).toBe(0)
  expect(weeklyMoves(words)).toEqual(['up', 'down', 'neutral'].map((direction) => ({ direction, change: 1 })))
  expect(weeklyMoves(keywords([5], [null, null]))).toEqual([])

  const droppedOut = keywords([0, 5, 9])
  expect(shareInTop(droppedOut, 50)).toBe(0)
  expect(weeklyMoves(droppedOut)).toEqual([{ direction: 'down', change: 1 }])
  expect(weeklyMoves(keywords([9, 5, 0]))).toEqual([{ direction: 'up', change: 1 }])
  expect(weeklyMoves(keywords([0, 0]))).toEqual([])
})

test.each([
  [1, [], 9, { isCollecting: true }],
  [1, [null], 1, { isCollecting: true }],
  [1, [null], 7, { isCollecting: false, average: undefined }],
  [0, [], 0, { isCollecting: false }],
  [1, [5, 6, 7, 8, 9, 10, 12, 40], 9, { average: 5, weekly: { change: 7, direction: 'up' } }],
  [1, [null, 6, 7, -8, 9, 10, 12], 9, { average: 6, isOutOfRange: true, hasWholeWeek: false }],
  [1, [null, null, null, null, null, null, null, 3.5], 30, { average: 3.5, hasWholeWeek: false }],
  [1, [0, 6, 7, 8, 9, 10, 12], 9, { average: undefined, hasWholeWeek: true, weekly: { direction: 'hide' } }],
])('the row of a domain with %i keywords at %j, %i days old', (total_keywords, positions, age, expected) => {
  const created_at = new Date(Date.now() - age * 86_400_000).toISOString()
  const domain: TrackedDomain = { domain_id: '1', created_at, metrics: { total_keywords, positions: days(positions) } }
  expect(summarizeDomain(domain)).toMatchObject(expected)
})

test('a domain that has dropped out of the results has no position today, whether the reply says 0 or nothing', () => {
  const [today, ...earlier] = days([0, 6, 7])
  const metrics = { total_keywords: 1, positions: [{ ...today, position: undefined }, ...earlier] }
  expect(summarizeDomain({ domain_id: '1', metrics }).average).toBeUndefined()
  expect(latestPosition(metrics.positions)).toBeUndefined()
})

test('keywords are cut at commas and line ends, ordered once, and read in any encoding', () => {
  expect(parseKeywords('seo, hosting\r\n\ncloud ,,SEO')).toEqual(['seo', 'hosting', 'cloud'])
  expect(parseKeywords('1\tbuy tea\t12,345\r\n2\tcloud\t980')).toEqual(['buy tea', 'cloud'])
  expect(parseKeywords('buy a house\nbuy  a\u00A0house\n\u200B\ncloud\u200B\ncloud')).toEqual(['buy a house', 'cloud'])
  expect(decodeKeywordFile(new TextEncoder().encode('\uFEFFХОСТИНГ').buffer)).toBe('ХОСТИНГ')
  expect(decodeKeywordFile(Uint8Array.of(0xd5, 0xce, 0xd1, 0xd2, 0xc8, 0xcd, 0xc3).buffer)).toBe('ХОСТИНГ')
  expect(decodeKeywordFile(Uint8Array.of(0xff, 0xfe, 0x25, 0x04, 0x1e, 0x04).buffer)).toBe('ХО')
  expect(decodeKeywordFile(Uint8Array.of(0xfe, 0xff, 0x04, 0x25, 0x04, 0x1e).buffer)).toBe('ХО')
})

test('a place without a name in the language of the interface gets another', () => {
  expect(
    pickLocalizedName([
      { language: 'LANGUAGE_RU', value: '' },
      { language: 'LANGUAGE_EN', value: 'Kazan' },
    ]),
  ).toBe('Kazan')
  expect(pickLocalizedName()).toBe('')
})

test("a snapshot decodes entities and finds the competitor's page", () => {
  expect(decodeEntities('&amp;lt;b&gt; &quot;a&#x27;')).toBe('<b> "a\'')
  expect(isHighlighted({ url: 'https://a.ru/x' }, 'competitor', ' HTTPS://A.ru/x// ')).toBe(true)
  expect(isHighlighted({ url: 'https://a.ru/x' }, 'user', 'https://a.ru/x')).toBe(false)
})
