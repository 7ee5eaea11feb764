import { computed } from 'vue'
import { useDisplay } from 'vuetify'
import { formatDate } from '@/core/text/dates'
import type { ChartConfig } from '@/uikit/chart/types'

interface Chart {
  label: string
  /** Heads the tooltip. */
  title?: string
  /** Charts of a group show their tooltips together. */
  group?: string
  /** A point of "days" stands for a whole day of the hosting's calendar, which keeps its name in every time zone. */
  axis: 'hours' | 'dates' | 'days'
  valueText: (value: number) => string
  /** Of the value axis, which then has a fixed width: such charts stand one under the other. */
  tickText?: (value: number) => string
  limit?: number
  /** Gets the position of the point. */
  onClick?: (index: number) => void
}

/** The charts of the statistics: one filled line over time. */
export function useChartConfig(describe: () => Chart) {
  const { smAndUp } = useDisplay()
  return computed((): ChartConfig => {
    const { label, title, group, axis, valueText, tickText, limit, onClick } = describe()
    return {
      type: 'line',
      data: { datasets: [{ label }] },
      options: {
        aspectRatio: smAndUp.value ? 3 : 1.6,
        onClick: (_, [point]) => point && onClick?.(point.index),
        scales: {
          x: {
            type: 'time',
            time: { unit: 'minute', displayFormats: { minute: axis === 'hours' ? 'HH:mm' : 'dd.MM' } },
            ticks: { source: 'data', maxTicksLimit: 6 },
          },
          y: {
            ...(tickText && {
              afterFit: (scale) => void (scale.width = 76),
              ticks: { callback: (value) => tickText(Number(value)) },
            }),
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
              callbacks: {
                body: valueText,
                title: axis === 'days' ? (day) => formatDate(day, 'd MMMM') : undefined,
              },
            },
          },
        },
      },
    }
  })
}
