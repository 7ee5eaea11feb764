import type { ActiveElement, Chart, ChartDataset, ChartOptions, InteractionModeFunction } from 'chart.js'

/** What `options.plugins.zorun` of a chart may say. */
export interface ZorunOptions {
  /** Charts of one group show the same moment. Their order in the shared tooltip goes by weight, the lowest first. */
  group?: string | { name: string; weight?: number }
  /** Fills the area below each line. */
  gradient?: boolean | { opacityFrom?: number; opacityTo?: number }
  offCustomLegend?: boolean
  /** Each point stands for a day of the provider's calendar, which keeps its name in every time zone. */
  isDaily?: boolean
  tooltip?: {
    /** A small one stands close to the pointer; others stand beside the middle of the chart. */
    mode?: 'normal' | 'small'
    /** No tooltip at all on narrow windows. */
    offMobileTooltip?: boolean
    callbacks?: {
      title?(moment: Date): string
      /** Isn't asked about what was not measured. */ body?(value: number): string
    }
  }
  /** A horizontal line at a limit. */
  annotations?: { yaxis?: { value: number } }
  /** The cross-hair. */
  VLine?: { display?: boolean; color?: string; width?: number; dash?: number[] }
}

declare module 'chart.js' {
  interface InteractionModeMap {
    bChartArea: InteractionModeFunction
  }
}

export type LineChart = Chart<'line', Point[]>
export type Point = { x: number | Date | null; y: number | null } | number | null
/** As screens hand them over: an `x` may be the text of a time, and whatever is missing becomes a gap. */
export type GivenPoint = { x?: number | string | Date | null; y?: number | null } | number | null | undefined

export interface ChartConfig {
  type: 'line'
  data: { datasets: Partial<ChartDataset<'line', Point[]>>[] }
  options?: ChartOptions<'line'> & { plugins?: { zorun?: ZorunOptions } }
}

export interface OpenTooltip {
  chart: LineChart
  /** The points under the pointer. */
  data: ActiveElement[]
  mode: 'desktop' | 'mobile'
  /** Where the side of the box stands that is next to the pointer. */
  position: { x: number; y: number; isLeft?: boolean }
}
