/** The charts of storages and CDN resources. Their sizes come in kibibytes. */
import { useRoute } from 'vue-router'
import { TimePeriod } from '@/core/constants'
import { t } from '@/core/text/i18n'
import type { StatsSeries } from '@/service-definitions/vps.v1'
import { formatCount, formatShortNumber } from '@/uikit/text/formatters'
import { formatSize } from '@/uikit/text/sizes'
import { getStatsPeriodFromQuery } from '../statistics/periods'
import { trimStatsSeries } from '../statistics/series'
import type { StatsChart } from '../statistics/statsChart'

export const trafficPeriods = [TimePeriod.Day, TimePeriod.Week, TimePeriod.Month, TimePeriod.Year]

/** The periods with which a statistics page opens. */
export function useAskedPeriods() {
  const { query } = useRoute()
  return {
    traffic: getStatsPeriodFromQuery(query.trafficConsumtionPeriod, TimePeriod.Month),
    requests: getStatsPeriodFromQuery(query.numberOfRequestsPeriod, TimePeriod.Hour),
  }
}

export const sumOfSeries = (...all: (StatsSeries | undefined)[]) =>
  all.flatMap((series) => series?.value ?? []).reduce<number>((sum, value) => sum + (Number(value) || 0), 0)

export const formatKibibytes = (size: number, fraction?: number) => formatSize(size * 1024, { fraction })

export function formatRate(rate: number) {
  const power = [3, 2, 1].find((step) => rate >= 1024 ** step) ?? 0
  return `${Math.round(rate / 1024 ** power)} ${[t('КБ/с'), t('МБ/с'), t('ГБ/с'), t('ТБ/с')][power]}`
}

/** Every date, also one without a value. */
const allPoints = (series: StatsSeries | undefined) =>
  (series?.date ?? []).map((date, index) => ({ x: Date.parse(date), y: series?.value?.[index] ?? null }))
const newestPoints = (series: StatsSeries | undefined, period: TimePeriod) => trimStatsSeries(series, period, 8)

/** The lines of a chart by their labels. */
type Lines<Reply> = Record<string, (reply: Reply) => StatsSeries | undefined>

const toLines = <Reply>(lines: Lines<Reply>, pointsOf = newestPoints): StatsChart<Reply>['lines'] =>
  Object.entries(lines).map(([label, of]) => ({ label, points: (reply, period) => pointsOf(of(reply), period) }))

/** The same chart in the size of the statistics pages. */
export const enlarged = <Reply>(chart: StatsChart<Reply>): StatsChart<Reply> => ({
  ...chart,
  timeLabels: (period) => (period === TimePeriod.Week ? 7 : 6),
  axisWidth: 60,
  wide: { aspectRatio: 3, dateFormat: 'dd.MM.yy' },
})

export const sizeChart = <Reply>(title: string, lines: Lines<Reply>, isCut = false): StatsChart<Reply> => ({
  title,
  lines: toLines(lines, isCut ? newestPoints : allPoints),
  value: (size) => formatKibibytes(size, 0),
  tick: (size) => formatKibibytes(size, 0),
  isBytes: true,
})

export const requestChart = <Reply>(lines: Lines<Reply>, group?: string): StatsChart<Reply> => ({
  title: t('Количество запросов'),
  lines: toLines(lines),
  value: (count) => `${formatCount(count)} ${t('шт')}`,
  tick: (count) => formatShortNumber(count, t),
  isCount: true,
  isStacked: true,
  group,
})

export const rateChart = <Reply>(lines: Lines<Reply>, group?: string): StatsChart<Reply> => ({
  title: t('Трафик'),
  lines: toLines(lines),
  value: formatRate,
  isBytes: true,
  suggestedMax: 10,
  group,
})
