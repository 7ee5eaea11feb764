import { expect, test, vi } from 'vitest'
import type { Alert, Metric } from '@/service-definitions/vpsAlert.v1'
import { formatAlertTime, toHistoryQuery } from './alertHistory'
import { getSplitAlertName } from './labels'
import * as rules from './rules'

const named = (...names: string[]) => names.map((name) => ({ id: name, name }))
const base = 'Новый набор правил мониторинга'

test.each([
  [[], `${base} 1`],
  [['a', 'b'], `${base} 3`],
  [['a', `${base} 4`, 'b'], `${base} 5`],
  [[`${base} 9`, `${base} 3`], `${base} 10`],
])('beside %j a new rule set is named %s', (names, name) => {
  expect(rules.defaultPolicyName(named(...names))).toBe(name)
})

test('a name has five letters and is nobody else’s', () => {
  const verdicts = ['  four ', ' taken ', 'fives'].map((name) => rules.validatePolicyName(name, named('taken')))
  expect(verdicts).toEqual([expect.stringContaining('больше 4'), expect.stringContaining('уже существует'), true])
})

test('a threshold with a comma is sent as the same number, in the alert’s name too', () => {
  const rule = { ...rules.newRule('CPU', []), threshold: ' 80,50' }
  expect(rules.toAlert(rule)).toMatchObject({ threshold: 80.5, name: 'CPU-GREATER-80.5-MIN_5' })
})

test.each<[string, Metric, unknown]>([
  ['', 'CPU', 'Поле обязательно для заполнения'],
  ['0', 'CPU', true],
  ['80,5', 'CPU', true],
  ['-5', 'MEMORY_UTILIZATION', 'Введите значение от 0 до 100'],
  ['90.559', 'CPU', 'Не больше двух знаков после запятой'],
  ['100.01', 'MEMORY_UTILIZATION', 'Введите значение от 0 до 100'],
  ['99999.99', 'LA_1', true],
  ['99999.99', 'CPU', 'Введите значение от 0 до 99999'],
  ['.', 'DISK_SPACE_AVAILABLE', 'Введите значение от 0 до ∞'],
])('threshold "%s" of %s', (text, metric, verdict) => expect(rules.validateThreshold(text, metric)).toBe(verdict))

test('rules stand by weight, and a new one behind them all', () => {
  const alert = [3, undefined, 1].map((sort_weight) => ({ sort_weight }) as Alert)
  const edited = rules.sortedRules({ id: '', name: '', alert }).map(rules.toEditedRule)
  expect([...edited, rules.newRule('CPU', edited)].map(({ sortWeight }) => sortWeight)).toEqual([0, 1, 3, 4])
})

test.each([
  ['CPU-GREATER-80-MIN_5-x', ['CPU', 'GREATER', '>', '80', '%', 'MIN_5', '5 мин.']],
  ['CPU-constructor', ['CPU', 'constructor', '', '', '%', '', '']],
  [undefined, ['', '', '', '', '', '', '']],
])('the alert %s in parts', (alert_name, parts) => {
  expect(Object.values(getSplitAlertName({ alert_name }))).toEqual(parts)
})

test("the history counts the provider's days, and names the year of old alerts", () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T23:30+03:00') })
  const [date_from, date_to] = ['2026-02-26T21:00:00.000Z', '2026-03-01T21:00:00.000Z']
  expect(toHistoryQuery({ page: 2, resourceIds: [], metrics: [], days: 3 })).toEqual({
    page: 1,
    page_size: 50,
    scope: [{ by_activated_at: { date_from, date_to } }],
  })
  expect(formatAlertTime(new Date(2026, 1, 27).toISOString())).toMatch(/^27 .* 00:00$/)
  expect(formatAlertTime(new Date(2025, 6, 1, 12).toISOString())).toMatch(/^01 .* 2025$/)
  vi.useRealTimers()
})
