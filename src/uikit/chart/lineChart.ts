/** Draws line charts. Comes with the chart library, so screens load it through `ZorunChart.vue` only. */
import {
  Chart,
  Filler,
  Interaction,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  TimeScale,
  type ChartOptions,
  type Plugin,
  type ScriptableContext,
} from 'chart.js'
import 'chartjs-adapter-date-fns'
import { _isPointInArea, color, getRelativePosition, merge } from 'chart.js/helpers'
import { ru } from 'date-fns/locale/ru'
import { providerDate } from '@/core/text/dates'
import { currentLocale } from '@/core/text/i18n'
import { pointsNear, timesOf, writeValue } from './hover'
import { useChartTheme } from './theme'
import type { ChartConfig, GivenPoint, LineChart, Point, ZorunOptions } from './types'

Chart.register(Filler, LinearScale, LineController, LineElement, PointElement, TimeScale)

/** The moment nearest to the pointer, in every line that is shown. */
Interaction.modes.bChartArea = (chart, event) => {
  const pointer = getRelativePosition(event, chart)
  if (!_isPointInArea(pointer, chart.chartArea)) return []
  return pointsNear(chart as LineChart, chart.scales.x!.getValueForPixel(pointer.x)!)
}

/** What the panel draws itself: the frame, the cross-hair and the line at a limit. */
const bChart: Plugin<'line', ZorunOptions> = {
  id: 'bChart',
  afterDatasetsDraw(chart, _, { VLine, annotations }) {
    const { ctx, chartArea: area, scales } = chart
    const { gridLinesColor, yAxisLimitColor } = useChartTheme().currentTheme.value.variables
    ctx.save()
    ctx.lineWidth = 1
    ctx.strokeStyle = gridLinesColor!
    ctx.strokeRect(area.left, area.top, area.width, area.height)

    const line = (fromX: number, fromY: number, toX: number, toY: number) => {
      ctx.beginPath()
      ctx.moveTo(fromX, fromY)
      ctx.lineTo(toX, toY)
      ctx.stroke()
    }
    const limit = annotations?.yaxis && scales.y!.getPixelForValue(annotations.yaxis.value)
    if (limit !== undefined && limit >= area.top && limit <= area.bottom) {
      ctx.strokeStyle = yAxisLimitColor!
      line(area.left, limit, area.right, limit)
    }
    const pointed = chart.getActiveElements()[0]?.element
    if (pointed && VLine?.display) {
      ctx.strokeStyle = VLine.color!
      ctx.lineWidth = VLine.width!
      ctx.setLineDash(VLine.dash!)
      line(pointed.x, area.top, pointed.x, area.bottom)
    }
    ctx.restore()
  },
}

/** The library tells by the first point of a line how to read the others, so a gap has their form. */
function toPoints(given: GivenPoint[] = [], isDaily?: boolean): Point[] {
  const gap = given.some((point) => point && typeof point === 'object') ? { x: null, y: null } : null
  return Array.from(given, (point) => {
    if (typeof point !== 'object' || !point) return point ?? gap
    const { x = null, y = null } = point
    return { x: x && isDaily ? providerDate(x) : typeof x === 'string' ? new Date(x) : x, y }
  })
}

const valueOf = (point?: Point) => (typeof point === 'object' ? point?.y : point)
const hasValues = (points: Point[]) => points.some(valueOf)
/** A line needs two values side by side: any other is drawn as a dot. */
const isAlone = (index: number, points: Point[]) =>
  valueOf(points[index]) != null && valueOf(points[index - 1]) == null && valueOf(points[index + 1]) == null

function toGradient({ chart }: ScriptableContext<'line'>, line: string, gradient: ZorunOptions['gradient']) {
  if (!chart.chartArea) return undefined // asked again once there is one
  const { opacityFrom = 0.3, opacityTo = 0.03 } = gradient === true ? {} : gradient || {}
  const { top, bottom } = chart.chartArea
  const fill = chart.ctx.createLinearGradient(0, top, 0, bottom)
  fill.addColorStop(0, color(line).alpha(opacityFrom).rgbString()!)
  fill.addColorStop(1, color(line).alpha(opacityTo).rgbString()!)
  return fill
}

function toDatasets({ data, options }: ChartConfig, series: Point[][]) {
  const palette = Object.values(useChartTheme().currentTheme.value.colors)
  const gradient = options?.plugins?.zorun?.gradient
  return data.datasets.map((dataset, index) => {
    const points = series[index] ?? []
    const own = palette[index % palette.length]!
    const borderColor = dataset.borderColor ?? own
    const backgroundColor = dataset.backgroundColor ?? own
    const isFilled = Boolean(gradient) && typeof borderColor === 'string' && hasValues(points)
    return {
      ...dataset,
      data: points,
      clip: false as const,
      borderColor,
      backgroundColor: isFilled
        ? (context: ScriptableContext<'line'>) => toGradient(context, borderColor, gradient)
        : backgroundColor,
      fill: dataset.fill ?? (isFilled && 'start'),
      pointRadius: points.map((_, index) => (isAlone(index, points) ? 2 : 0)),
      pointBackgroundColor: backgroundColor,
      pointHoverBackgroundColor: backgroundColor,
      pointHoverBorderColor: 'transparent',
    }
  })
}

/** A tap is a mouse event too. With touch events each swipe over a chart would open its tooltip. */
const events: ChartOptions<'line'>['events'] = ['mousemove', 'mouseout', 'click']

/** The panel's own settings, under what the screen wants, under what no screen may change. */
function toOptions({ options }: ChartConfig, range: { min?: number; max?: number }): ChartOptions<'line'> {
  const { gridLinesColor, ticksTextColor, vLineColor, ...variables } = useChartTheme().currentTheme.value.variables
  const axis = {
    border: { display: false },
    grid: { drawTicks: false, color: gridLinesColor },
    ticks: { padding: 10, color: ticksTextColor, font: { family: variables['--font-body'] } },
  }
  const common = {
    elements: { line: { borderWidth: 1, tension: 0.25 }, point: { radius: 0 } },
    interaction: { mode: 'bChartArea' },
    events,
    scales: {
      x: merge({}, [
        axis,
        {
          adapters: { date: { locale: currentLocale() === 'ru' ? ru : undefined } },
          bounds: 'ticks',
          ticks: { maxTicksLimit: 8, minRotation: 0, maxRotation: 0, autoSkipPadding: 12 },
        },
      ]),
      y: merge({}, [axis, { beginAtZero: true, ticks: { callback: writeValue } }]),
    },
    plugins: { bChart: { VLine: { display: true, color: vLineColor, width: 1, dash: [] } } },
  }
  const fixed = {
    animation: false,
    responsive: true,
    scales: { x: range, y: { grid: { color: gridLinesColor }, ticks: { color: ticksTextColor, maxTicksLimit: 5 } } },
    plugins: { bChart: options?.plugins?.zorun ?? {} },
  }
  return merge({}, [common, options ?? {}, fixed]) as ChartOptions<'line'>
}

/** Creates the chart; `redraw` brings it up to date and keeps the lines hidden that the customer has hidden. */
export function createLineChart(
  canvas: HTMLCanvasElement,
  onHover: (chart: LineChart) => void,
  /** Given at the start: the library measures the chart's place before it reads the other options, and never again. */
  aspectRatio?: number,
) {
  /** The library draws a chart up to three times before it has its data. */
  let isReady = false
  const hover: Plugin<'line'> = { id: 'hover', beforeUpdate: () => isReady, afterEvent: () => onHover(chart) }
  const chart: LineChart = new Chart(canvas, {
    type: 'line',
    data: { datasets: [] },
    options: { animation: false, events, aspectRatio },
    plugins: [bChart, hover],
  })
  let series: Point[][] = []
  let range = {}

  function redraw(config: ChartConfig, data: GivenPoint[][]) {
    if (data.length) {
      series = data.map((points) => toPoints(points, config.options?.plugins?.zorun?.isDaily))
      const times = series.flatMap(timesOf).filter(Boolean)
      if (times.length) range = { min: Math.min(...times), max: Math.max(...times) }
    }
    chart.data.datasets = toDatasets(config, series).map((dataset, index) =>
      Object.assign(chart.data.datasets[index] ?? {}, dataset),
    )
    chart.options = toOptions(config, range)
    isReady = true
    chart.update('none')
  }
  return { chart, redraw }
}
