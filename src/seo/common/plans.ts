import { currentLocale } from '@/core/text/i18n'
import { formatMoney } from '@/uikit/text/formatters'

export interface PlanFeature {
  icon: string
  title: string
  description: string
}

export const wholeRoubles = (price: number) => formatMoney(price, 'RUB', { fraction: 0, locale: currentLocale() })
