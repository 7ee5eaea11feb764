import { t } from '@/core/text/i18n'
import { formatPrice, type Price } from '@/uikit/text/prices'

export interface PlanFeature {
  icon: string
  title: string
  description: string
}

/** 80 ₽, but 80,40 ₽: what is charged must stand there. */
export const shortRoubles = (price: Price) => formatPrice(price, { trailingZero: false })

export const freeChecksFirst = (count: number) =>
  count > 0
    ? t(
        'Сначала будет использована {0} бесплатная проверка|Сначала будут использованы {0} бесплатные проверки|Сначала будут использованы {0} бесплатных проверок',
        [count],
        count,
      )
    : ''
