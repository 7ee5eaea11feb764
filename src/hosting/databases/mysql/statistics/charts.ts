/** The three charts of a database: where their points come from and how they are drawn. */
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import {
  LegacyMysqlClient,
  type MysqlLoadFigures,
  type MysqlLoadTotal,
  type MysqlPoint,
} from '@/service-definitions/mysql.legacy'
import type { RequestOptions } from '@/service-definitions/request'
import { toChartPoints } from '@/uikit/chart/points'
import type { TimeChart } from '@/uikit/chart/useChartConfig'
import { measured, measuredSize } from '@/uikit/text/figures'

export type ChartKind = 'hours' | 'days' | 'sizes'

export interface Statistics {
  points: { x: number; y: number }[]
  figures: MysqlLoadFigures
}

const toStatistics = (points: MysqlPoint[] = [], total: MysqlLoadTotal = []): Statistics => ({
  points: toChartPoints(points).map(({ x, y }) => ({ x, y: y && Math.max(0, y) })),
  figures: Array.isArray(total) ? {} : total,
})

export async function readStatistics(dbname: string, kind: ChartKind, options?: RequestOptions) {
  const panel = createServiceClient(LegacyMysqlClient)
  if (kind === 'sizes') return toStatistics((await panel.getSizeDbStatistics({ dbname }, options)).size_days)
  if (kind === 'days') {
    const { days, total_month } = await panel.getDaysDbStatistics({ dbname }, options)
    return toStatistics(days, total_month)
  }
  const { hours, total_day } = await panel.getHoursDbStatistics({ dbname }, options)
  return toStatistics(hours?.slice(-24), total_day)
}

export const sizeText = (kilobytes: number) => measuredSize(kilobytes, { fromUnit: 'KB' })
const secondsText = (seconds: number) => measured(seconds, t('сек'))

export const chartTitle = (kind: ChartKind) =>
  ({
    hours: t('Использование процессорного времени по часам'),
    days: t('Использование процессорного времени по дням'),
    sizes: t('Размер базы данных'),
  })[kind]

export function chartLook(kind: ChartKind): TimeChart {
  const valueText = kind === 'sizes' ? sizeText : secondsText
  return {
    label: kind === 'sizes' ? t('Занято') : t('Время ЦП'),
    axis: kind === 'hours' ? 'hours' : 'days',
    timeLabels: 8,
    valueText,
    tickText: valueText,
  }
}
