import type { Statistic } from '@/service-definitions/microserviceProtected.v1'

export type StatisticPair = [seconds: number, value: number]

export const toPairs = ({ point = [] }: Statistic) =>
  point.map(({ timestamp, value }): StatisticPair => [Number(timestamp) || 0, Number(value) || 0])

export const toChartLine = (pairs: StatisticPair[]) =>
  pairs.map(([seconds, value]) => ({ x: seconds * 1000, y: Math.max(0, value) }))
