import { computed, ref } from 'vue'
import { t } from '@/core/text/i18n'
import { formatMoney, roundTo } from '@/uikit/text/formatters'
import { unknownPriceText, type Price } from '@/uikit/text/prices'
import type { BillingPeriod } from '../settings/billingPeriod'

const isMonthly = ref(false)

/** Whether prices are shown per month rather than per day: one choice for all cloud pages. */
export const usePriceSwitch = () => isMonthly

export interface OrderItem {
  /** The line's name; no two lines have the same. */
  label: string
  quantity?: number | string
  unit?: string
  /** Roubles for the chosen period, or a note in a price's place. Unknown, it makes the total unknown. */
  value: Price | string
}

export const useOrderItems = (build: () => OrderItem[]) => computed(build)

export const periodWord = (period: BillingPeriod) =>
  ({ hour: t('в час'), day: t('в день'), month: t('в месяц') })[period]

/** With the sign behind the sum in every language. An hour is rounded up to kopecks; other prices lose zero kopecks. */
export function formatCloudPrice(amount: Price, period: BillingPeriod, fraction = 2) {
  if (amount === undefined) return unknownPriceText()
  if (period === 'hour') return formatMoney(amount, 'RUB', { rounding: 'ceil' })
  // Rounded first: a sum that misses a whole number by a hair is whole.
  return formatMoney(roundTo(amount, fraction), 'RUB', { fraction, trailingZero: false })
}

/** "0,55 ₽ в час". */
export const formatPricePerPeriod = (amount: Price, period: BillingPeriod, fraction = 2) =>
  amount === undefined ? unknownPriceText() : `${formatCloudPrice(amount, period, fraction)} ${periodWord(period)}`

/** The price of a service that the customer has. The back end leaves out a price of 0. */
export const formatServicePrice = (price_day: Price) => formatPricePerPeriod(price_day ?? 0, 'day')
