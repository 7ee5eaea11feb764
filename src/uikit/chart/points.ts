/** The statistics of the hosting as points of a chart. Their clock stands at `providerZone`; the chart shows the device's. */
import { providerZone } from '@/core/constants'
import type { LoadSeries } from '@/service-definitions/info.legacy'

/** A day without a time takes no offset: it needs its midnight first. */
const toMoment = (time: string) => Date.parse(`${time.slice(0, 10)}T${time.slice(11) || '00:00'}${providerZone}`)

export const toChartPoints = (series: LoadSeries) => series.map(([time, y]) => ({ x: toMoment(time), y }))

/** `day`: "yyyy-MM-dd". */
export const toDayChartPoints = (series: LoadSeries, day: string) =>
  toChartPoints(series.filter(([time]) => time.startsWith(day)))
