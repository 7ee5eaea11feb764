import { computed } from 'vue'
import { useDisplay } from 'vuetify'
import type { ChartConfig } from './types'

export interface TimeChart {
  label: string
  /** Heads the tooltip. */
  title?: string
  /** Charts of a group show their tooltips together. */
  group?: string
  /** By default it follows the window's width. */
  aspectRatio?: number
  /** A point of "days" stands for a whole day of the provider's calendar, which keeps its name in every time zone. */
  axis: 'hours' | 'dates' | 'days'
  /** With "day" the labels stand where days begin, however dense the points are. */
  unit?: 'day'
  /** The most labels on the time axis. */
  timeLabels?: number
  /** A value in the tooltip, with its unit. */
  valueText?: (value: number) => string
  /** A value on the axis, which in a group has a fixed width: such charts stand one under the other. */
  tickText?: (value: number) => string
  /** The moment in the tooltip. */
  momentText?: (moment: Date) => string
  /** Stands close to the pointer. */
  hasSmallTooltip?: boolean
  /** Drawn as a line across the chart. */
  limit?: number
  /** Where the value axis ends. */
  max?: number
  /** The value axis reaches at least so far. */
  suggestedMax?: number
  /** Gets the position of the point. */
  onClick?: (index: number) => void
}

/** The configuration of a chart with one filled line over time, for `ZorunChart`. */
export function useChartConfig(describe: () => TimeChart) {
  const { smAndUp } = useDisplay()
  return computed((): ChartConfig => {
    const chart = describe()
    const { label, title, group, axis, tickText, limit, max, suggestedMax } = chart
    const unit = chart.unit ?? (axis === 'hours' ? 'minute' : 'hour')
    return {
      type: 'line',
      data: { datasets: [{ label }] },
      options: {
        aspectRatio: chart.aspectRatio ?? (smAndUp.value ? 3 : 1.6),
        onClick: (_, [point]) => point && chart.onClick?.(point.index),
        scales: {
          x: {
            type: 'time',
            time: { unit, displayFormats: { [unit]: axis === 'hours' ? 'HH:mm' : 'dd.MM' } },
            ticks: { source: 'data', maxTicksLimit: chart.timeLabels ?? 6 },
          },
          y: {
            max,
            suggestedMax,
            ...(tickText && { ticks: { precision: 2, callback: (value) => tickText(Number(value)) } }),
            ...(tickText && group && { afterFit: (scale) => void (scale.width = 76) }),
          },
        },
        plugins: {
          title: { display: false, text: title },
          zorun: {
            offCustomLegend: true,
            gradient: true,
            isDaily: axis === 'days',
            group,
            annotations: limit ? { yaxis: { value: limit } } : undefined,
            tooltip: {
              mode: chart.hasSmallTooltip ? 'small' : undefined,
              callbacks: { body: chart.valueText, title: chart.momentText },
            },
          },
        },
      },
    }
  })
}
