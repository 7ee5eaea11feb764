/*
 * Turns the partner's traffic and money figures into chart series for a chosen period. A load
 * hands the period to both charts as a pair of ISO strings; each reads its own lines from the
 * partner store, and toChart pads them to the period and picks the date format. The padding relies
 * on points that come in ascending order of date.
 */
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { formatDate, providerDate } from '@/core/text/dates'
import type { ChartPoints } from '../models'
import { usePartnerStore } from '../partnerStore'

export interface Period {
  from: Date
  to: Date
}

/** A day that the earlier month lacks rolls over: a month before 31 March is 3 March. */
export const lastMonths = (months: number, now = providerDate()): Period => ({
  from: new Date(now.getFullYear(), now.getMonth() - months, now.getDate()),
  to: now,
})

/**
 * The time without an offset makes the text parse as local midnight; a bare date would be taken as
 * UTC and could shift the point by hours.
 */
export const midnightOf = (moment: Date | string) => new Date(`${formatDate(moment, 'yyyy-MM-dd')}T00:00`).getTime()

export function abbreviateAxisNumber(value: number) {
  // The unit is chosen before rounding, so 999_999 becomes "1000K" and 1_000_000 becomes "1M".
  const [unit, letter] = Math.abs(value) > 999_999 ? [1_000_000, 'M'] : [1_000, 'K']
  // Dividing by a tenth of the unit keeps one decimal: 1_540 / 100 rounds to 15, which gives
  // "1.5K". Up to 999 the number stays as it is.
  return Math.abs(value) > 999 ? `${Math.round(value / (unit / 10)) / 10}${letter}` : String(value)
}

/** Points without a value at either end let the axis run over the whole period. */
export function toSeries(points: ChartPoints, { from, to }: Period) {
  const series = points
    .map(({ date, value }): { x: number; y: number | null } => ({ x: midnightOf(date), y: value }))
    .filter(({ x }) => !Number.isNaN(x))
  // No points means no padding either: the chart gets an empty series, not two points without
  // values.
  if (!series.length) return series
  const [start, end] = [midnightOf(from), midnightOf(to)]
  // Only the first and last points are compared with the period. Points on 5 and 20 March in a
  // period from 1 to 31 March become four.
  if (series[0]!.x > start) series.unshift({ x: start, y: null })
  if (series.at(-1)!.x < end) series.push({ x: end, y: null })
  return series
}

const toChart = (lines: ChartPoints[], period: Period) => ({
  series: lines.map((points) => toSeries(points, period)),
  dayFormat: period.from.getFullYear() === period.to.getFullYear() ? 'dd.MM' : 'dd.MM.yy',
})

export type ChartData = ReturnType<typeof toChart>

/** The two charts of a period. One that fails doesn't hold up the other. */
export function usePartnerCharts() {
  const store = usePartnerStore()

  const useChart = (readLines: (period: Period, signal?: AbortSignal) => Promise<ChartPoints[]>) =>
    useResource({
      waits: true,
      keepsDataBetweenKeys: true,
      // The key arrives as text and is turned back into dates for the store and the chart.
      async read({ signal }, [from, to]: [string, string]) {
        const period = { from: new Date(from), to: new Date(to) }
        return toChart(await readLines(period, signal), period)
      },
    })
  const traffic = useChart(async ({ from, to }, signal) => {
    const { hit, registration } = await store.loadTrafficChart(from, to, signal)
    return [hit, registration]
  })
  const money = useChart(async ({ from, to }, signal) => {
    const { total, oldReferral, newReferral } = await store.loadMoneyChart(from, to, signal)
    return [total, oldReferral, newReferral]
  })

  // Starts both requests without waiting for them. Both dates must be valid, since toISOString
  // throws on an invalid one before any catch is attached.
  function load({ from, to }: Period) {
    for (const chart of [traffic, money])
      chart.load([from.toISOString(), to.toISOString()]).catch(GlobalErrorHandler.handleError)
  }
  return { traffic, money, load }
}
