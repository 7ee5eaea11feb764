import { TimePeriod } from '@/core/constants'
import type { ChartConfig, ZorunOptions } from '@/uikit/chart/types'
import { byteTicks } from './byteAxis'
import type { ChartPoint } from './series'

/** What one chart shows of a reply. Make it in a function or a computed value: its texts follow the language. */
export interface StatsChart<Reply> {
  title: string
  lines: { label: string; points: (reply: Reply, period: TimePeriod) => ChartPoint[] }[]
  /** A value in the tooltip, with its unit. */
  value: (value: number) => string
  /** A value on the axis, where it is written shorter. */
  tick?: (value: number) => string
  /** Where the axis ends; without one, or with 0, it follows the values. */
  max?: number
  /** The axis reaches at least so far. */
  suggestedMax?: number
  step?: number
  /** The axis is divided into round numbers of bytes. */
  isBytes?: boolean
  /** The axis has only whole numbers, and few. */
  isCount?: boolean
  /** Each line stands on those before it. */
  isStacked?: boolean
  /** Charts of one group share their tooltip. */
  group?: ZorunOptions['group']
  /** By default where there are several lines. */
  hasLegend?: boolean
  /** The most labels on the time axis; 6 by default. */
  timeLabels?: (period: TimePeriod) => number
  /** In px, so that charts below each other begin at the same place. */
  axisWidth?: number
  /** What differs where there is room. */
  wide?: { aspectRatio: number; dateFormat: string }
}

export function toChartConfig<Reply>(chart: StatsChart<Reply>, period: TimePeriod, isWide: boolean): ChartConfig {
  const { aspectRatio = 2.6, dateFormat = 'dd.MM' } = isWide ? (chart.wide ?? {}) : { aspectRatio: 1.8 }
  const { title, lines, value, tick = value, max, suggestedMax, step, group, hasLegend = lines.length > 1 } = chart
  const font = { size: 10 }
  return {
    type: 'line',
    data: { datasets: lines.map(({ label }) => ({ label })) },
    options: {
      aspectRatio,
      plugins: {
        title: { display: false, text: title },
        zorun: { group, gradient: true, offCustomLegend: !hasLegend, tooltip: { callbacks: { body: value } } },
      },
      scales: {
        x: {
          type: 'time',
          time: {
            unit: period >= TimePeriod.Week ? 'hour' : 'minute',
            displayFormats: { minute: 'HH:mm', hour: dateFormat },
          },
          ticks: { source: 'data', maxTicksLimit: chart.timeLabels?.(period) ?? 6, padding: 8, font },
        },
        y: {
          // Longer labels widen it; the 10 px to their left are padding.
          afterFit: (axis) => void (axis.width = Math.max(chart.axisWidth ?? axis.width, axis.width - 10)),
          afterBuildTicks: chart.isBytes ? byteTicks(isWide ? 4 : 2, suggestedMax) : undefined,
          stacked: chart.isStacked,
          max: max || undefined,
          suggestedMax: suggestedMax ?? (max || undefined),
          ticks: {
            precision: 2, // finer marks would be written alike
            ...(chart.isCount && { precision: 0, maxTicksLimit: isWide ? 5 : 3 }),
            stepSize: step,
            font,
            callback: (mark) => tick(Number(mark)),
          },
        },
      },
    },
  }
}
