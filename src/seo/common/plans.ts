import { formatRoubles } from '@/uikit/text/roubles'

export interface PlanFeature {
  icon: string
  title: string
  description: string
}

export const wholeRoubles = (price: number) => formatRoubles(price, { fraction: 0 })
