import type { ChartPoint } from '@/cloud/console'

const warningShare = 0.9

/** The first series, the CPU, is measured against the axis; the others are percentages. */
export const hasStatsWarning = (series: ChartPoint[][], max: number) =>
  series.some((points, index) => points.some(({ y }) => y !== null && y >= (index ? 100 : max) * warningShare))
