import { TimePeriod } from '@/core/constants'
import type { StatsSeries } from '@/service-definitions/vps.v1'
import { statsPeriodName } from './periods'

export interface ChartPoint {
  x: number
  /** Null for a gap. */
  y: number | null
}

const minute = 60_000
const hour = 60 * minute
const grids: Record<string, [points: number, step: number] | undefined> = {
  HOUR: [59, minute],
  DAY: [24, hour],
  WEEK: [14, 12 * hour],
  MONTH: [30, 24 * hour],
  YEAR: [12, 360 * hour],
}

/** The moments of a period, the last of which is `end`. The period may be given by its name. */
export function buildStatsGrid(period: TimePeriod | string, end = Date.now()) {
  const [points, step] = grids[typeof period === 'string' ? period.toUpperCase() : statsPeriodName(period)] ?? [0, 0]
  return Array.from({ length: points }, (_, index) => end - (points - 1 - index) * step)
}

function pointsOf(series: StatsSeries | undefined): ChartPoint[] {
  const [dates, values] = [series?.date ?? [], series?.value ?? []]
  if (dates.length !== values.length) return []
  return dates.map((date, index) => ({ x: Date.parse(date), y: values[index] ?? null }))
}

/** The series on its period's grid, so that what was not measured shows as a gap. */
export function fillStatsGaps(series: StatsSeries | undefined, period: TimePeriod | string): ChartPoint[] {
  const points = pointsOf(series)
  const values = new Map(points.map(({ x, y }) => [x, y]))
  return buildStatsGrid(period, points.at(-1)?.x).map((x) => ({ x, y: values.get(x) ?? null }))
}

/** The newest points that the period spans. A week has 15 where two are measured a day, 8 where one is. */
export function trimStatsSeries(series: StatsSeries | undefined, period: TimePeriod, pointsOfWeek = 15) {
  const points = pointsOf(series)
  if (period === TimePeriod.Hour) return points.slice(-61)
  return period === TimePeriod.Week ? points.slice(-pointsOfWeek) : points
}
