import { expect, test } from 'vitest'
import { getStatsPeriodFromQuery, StatsPeriod } from './periods'
import { buildStatsGrid, fillStatsGaps, trimStatsSeries } from './series'

const hourly = (length: number) => ({
  date: Array.from({ length }, (_, index) => new Date(index * 3_600_000).toISOString()),
  value: Array.from({ length }, (_, index) => index),
})

test.each([
  [StatsPeriod.Hour, 61],
  [StatsPeriod.Week, 15],
  [StatsPeriod.Day, 100],
])('period %i shows the newest %i of 100 points', (period, count) => {
  const points = trimStatsSeries(hourly(100), period)
  expect([points.length, points.at(-1)]).toEqual([count, { x: 99 * 3_600_000, y: 99 }])
})

test('lists of different lengths draw nothing', () => {
  const broken = { ...hourly(10), value: [1] }
  expect(trimStatsSeries(broken, StatsPeriod.Day)).toEqual([])
  expect(fillStatsGaps(broken, 'DAY').map(({ y }) => y)).toEqual(Array(24).fill(null))
})

test('what was not measured, or not on the grid, is a gap; 0 is a value', () => {
  const series = hourly(24)
  series.date[5] = new Date(5.5 * 3_600_000).toISOString()
  expect(fillStatsGaps(series, StatsPeriod.Day).map(({ y }) => y)).toEqual(
    series.value.map((y) => (y === 5 ? null : y)),
  )
})

test('a grid is found by number or name', () => {
  expect(buildStatsGrid('hour', 0)).toEqual(buildStatsGrid(StatsPeriod.Hour, 0))
  expect(buildStatsGrid('YEAR', 0).slice(-2)).toEqual([-1_296_000_000, 0])
  expect(buildStatsGrid('decade')).toEqual([])
})

test.each([
  ['2', 2],
  ['0', 0],
  [['4', '1'], 4],
  ['7', 3],
  ['1.5', 3],
  ['abc', 3],
  ['', 3],
  [null, 3],
])('the query value %j is period %i', (query, period) => {
  expect(getStatsPeriodFromQuery(query, StatsPeriod.Month)).toBe(period)
})
