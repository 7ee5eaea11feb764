import { formatDate, providerDate } from '@/core/text/dates'
import { useLoad } from '../common/useLoad'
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

export const midnightOf = (moment: Date | string) => new Date(`${formatDate(moment, 'yyyy-MM-dd')}T00:00`).getTime()

export function abbreviateAxisNumber(value: number) {
  const [unit, letter] = Math.abs(value) > 999_999 ? [1_000_000, 'M'] : [1_000, 'K']
  return Math.abs(value) > 999 ? `${Math.round(value / (unit / 10)) / 10}${letter}` : String(value)
}

/** Points without a value at either end let the axis run over the whole period. */
export function toSeries(points: ChartPoints, { from, to }: Period) {
  const series = points
    .map(({ date, value }) => ({ x: midnightOf(date), y: value }))
    .filter(({ x }) => !Number.isNaN(x))
  if (!series.length) return series
  const [start, end] = [midnightOf(from), midnightOf(to)]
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

  const traffic = useLoad(async (signal, period: Period) => {
    const { hit, registration } = await store.loadTrafficChart(period.from, period.to, signal)
    return toChart([hit, registration], period)
  })
  const money = useLoad(async (signal, period: Period) => {
    const { total, oldReferral, newReferral } = await store.loadMoneyChart(period.from, period.to, signal)
    return toChart([total, oldReferral, newReferral], period)
  })

  return { traffic, money, load: (period: Period) => [traffic, money].forEach((chart) => void chart.load(period)) }
}
