/** Which moment the charts of the page point at. One tooltip is open at a time; charts of a group point together. */
import { capitalize, shallowRef } from 'vue'
import { formatDate } from '@/core/text/dates'
import { overlayAround } from '../dialogs/overlayAround'
import { measured, notMeasured } from '../text/figures'
import type { ChartConfig, LineChart, OpenTooltip, Point } from './types'

const charts = new Map<LineChart, ChartConfig>()
export const openTooltip = shallowRef<OpenTooltip>()

export const optionsOf = (chart: LineChart) => charts.get(chart)?.options?.plugins
function placeInGroup(config?: ChartConfig) {
  const group = config?.options?.plugins?.zorun?.group
  return typeof group === 'object' ? { weight: 1, ...group } : { name: group, weight: 1 }
}

/** Whether a chart of this configuration shows the same moment as `chart`. */
export function isInGroupOf(chart: LineChart, config?: ChartConfig) {
  const { name } = placeInGroup(config)
  return Boolean(name) && name === placeInGroup(charts.get(chart)).name
}

/** Also called when the chart's options have changed. */
export const addChart = (chart: LineChart, config: ChartConfig) => void charts.set(chart, config)

export function removeChart(chart: LineChart) {
  closeTooltip(chart)
  charts.delete(chart)
}

/** The charts on the page that point together with this one, itself included: by weight, then as they stand on the page. */
function groupOf(chart: LineChart) {
  const members = [...charts].filter(
    ([other, config]) => other === chart || (isInGroupOf(chart, config) && other.canvas?.isConnected),
  )
  return members
    .sort(
      ([a, one], [b, other]) =>
        placeInGroup(one).weight - placeInGroup(other).weight ||
        (a.canvas.compareDocumentPosition(b.canvas) & Node.DOCUMENT_POSITION_PRECEDING ? 1 : -1),
    )
    .map(([member]) => member)
}

export const timesOf = (data: Point[]) => data.map((point) => Number((typeof point === 'object' && point?.x) || NaN))

/** The lines that are shown. The longest comes first: its points are the moments that can be pointed at. */
const linesOf = (chart: LineChart) =>
  chart
    .getSortedVisibleDatasetMetas()
    .map(({ index, data }) => ({ datasetIndex: index, data, times: timesOf(chart.data.datasets[index]!.data) }))
    .sort((a, b) => b.times.length - a.times.length)

function nearestTo(wanted: number, times: number[]) {
  let [nearest, distance] = [-1, Infinity]
  times.forEach((time, index) => {
    if (Math.abs(time - wanted) < distance) [nearest, distance] = [index, Math.abs(time - wanted)]
  })
  return nearest
}

/**
 * What a chart's lines show at a moment of `pointed`. They need not begin and end together, nor be measured in the same
 * second: each gives its nearest point, unless another moment is nearer to that.
 */
function pointsAt(chart: LineChart, index: number, pointed = chart) {
  const moments = linesOf(pointed)[0]?.times ?? []
  return linesOf(chart).flatMap(({ datasetIndex, data, times }) => {
    const place = nearestTo(moments[index]!, times)
    const element = data[place]
    return element && nearestTo(times[place]!, moments) === index ? { datasetIndex, index: place, element } : []
  })
}

export const pointsNear = (chart: LineChart, time: number) =>
  pointsAt(chart, nearestTo(time, linesOf(chart)[0]?.times ?? []))

/** Sets what is pointed at directly: passed on as events, a hover would come back from the other charts. */
function point(chart: LineChart, index?: number, pointed = chart) {
  const points = index === undefined ? [] : pointsAt(chart, index, pointed)
  if (!points.length && !chart.getActiveElements().length) return
  chart.setActiveElements(points)
  chart.draw()
}

function release(chart: LineChart) {
  if (openTooltip.value?.chart === chart) openTooltip.value = undefined
  for (const member of groupOf(chart)) if (member.canvas?.isConnected) point(member)
}

export const closeTooltip = (chart: LineChart) => void (openTooltip.value?.chart === chart && release(chart))

/** The tooltip's place: beside the pointed moment, on the side that has room. */
function findPlace(chart: LineChart, isSmall: boolean) {
  const overlay = overlayAround(chart.canvas)
  const container = overlay ?? document.documentElement
  const origin = container.getBoundingClientRect()
  const canvas = chart.canvas.getBoundingClientRect()
  const top = canvas.top - origin.top + (overlay?.scrollTop ?? 0)
  const x = chart.getActiveElements()[0]!.element.x + canvas.left - origin.left
  if (isSmall) return x < 430 ? { x: x + 30, y: top + 20 } : { x: x - 30, y: top + 20, isLeft: true }

  const y = Math.max(100, Math.min(top + canvas.height / 2, container.scrollHeight - 200))
  const isLeft = x > origin.width - 330 && x > 285
  return { x: isLeft ? x - 15 : x + 25, y, isLeft }
}

/** Follows the pointer over a chart. */
export function followPointer(chart: LineChart) {
  const open = openTooltip.value
  const data = chart.getActiveElements()
  const { offMobileTooltip, mode: size } = optionsOf(chart)?.zorun?.tooltip ?? {}
  const mode = window.innerWidth <= 640 ? 'mobile' : 'desktop'
  if (!data.length) {
    // The panel at the bottom of a phone stays until it is closed.
    if (mode === 'mobile' && open?.chart === chart) chart.setActiveElements(open.data)
    else release(chart)
    return
  }
  if (open?.data === data) return
  if (open && !groupOf(chart).includes(open.chart)) release(open.chart)
  if (mode === 'desktop' || !offMobileTooltip)
    openTooltip.value = { chart, data, mode, position: findPlace(chart, size === 'small') }
  for (const other of groupOf(chart)) if (other !== chart) point(other, data[0]!.index, chart)
}

/** Opens the tooltip at this place of the data, for the keyboard. */
export function pointAt(chart: LineChart, index: number) {
  point(chart, index)
  followPointer(chart)
}

/** The moment that a place of the data stands for, in words. */
export function momentAt(chart: LineChart, index: number) {
  const x = linesOf(chart)[0]?.times[index]
  if (!x) return ''
  const { isDaily, tooltip } = optionsOf(chart)?.zorun ?? {}
  return tooltip?.callbacks?.title?.(new Date(x)) ?? capitalize(formatDate(x, `EEE, d MMM${isDaily ? '' : ', HH:mm'}`))
}

/** A value as it came, in the customer's language. */
export const writeValue = (value: number) => measured(value, '', { fraction: 6 })

/** What every chart of the group shows at the moment of this place of the data. */
export const valuesAt = (chart: LineChart, index: number) =>
  groupOf(chart).map((member) => {
    const points = pointsAt(member, index, chart)
    const values = member.data.datasets.flatMap(({ label, data, borderColor, backgroundColor }, line) => {
      if (!member.isDatasetVisible(line)) return []
      const point = data[points.find(({ datasetIndex }) => datasetIndex === line)?.index ?? -1]
      const value = typeof point === 'object' ? point?.y : point
      const color = [borderColor, backgroundColor].find((color) => typeof color === 'string') ?? '#000'
      const write = optionsOf(member)?.zorun?.tooltip?.callbacks?.body ?? writeValue
      return { label, color, text: value == null ? notMeasured : write(value) }
    })
    return { name: optionsOf(member)?.title?.text, isHovered: member === chart, values }
  })
