/** Made-up measurements. They lie exactly on the grid of the panel's charts, and a moment's value never changes. */
import type { StatisticPeriod } from '@/service-definitions/cloud.v1'

const minute = 60_000
const hour = 60 * minute
const grids: Record<string, [points: number, step: number]> = {
  HOUR: [61, minute],
  DAY: [24, hour],
  WEEK: [15, 12 * hour],
  MONTH: [30, 24 * hour],
  YEAR: [12, 360 * hour],
}

/** Oldest first. */
export function timesOf(period?: StatisticPeriod | string) {
  const [points, step] = grids[period ?? ''] ?? grids.HOUR
  const last = Math.floor(Date.now() / step) * step
  return Array.from({ length: points }, (_, index) => last - (points - 1 - index) * step)
}

export const datesOf = (times: number[]) => times.map((time) => new Date(time).toISOString())

/** Between `low` and `high`; each `name` has a curve of its own. */
export function valuesOf(times: number[], name: string, low: number, high: number) {
  const phase = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1_000, 0)
  return times.map((time) => {
    const at = time / minute + phase
    const share = 0.5 + 0.3 * Math.sin(at / 11) + 0.2 * Math.sin(at * 1.7) * Math.sin(at / 3)
    return Number((low + (high - low) * share).toFixed(2))
  })
}

export const seriesOf = (times: number[], name: string, low: number, high: number) => ({
  date: datesOf(times),
  value: valuesOf(times, name, low, high),
})
