import { formatPricePerPeriod, usePriceSwitch } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Price as Prices } from '@/service-definitions/k8s.v1'
import { multiplyPrice, toPrice, type Price } from '@/uikit/text/prices'
import { formatSize } from '@/uikit/text/sizes'

const isMonthly = usePriceSwitch()

/**
 * For the period of the price switch, unless told otherwise. The store has filled in what costs nothing: what is missing here
 * is unknown, and orders nothing.
 */
export const amountOf = (prices: Prices | undefined, monthly = isMonthly.value) =>
  toPrice(monthly ? prices?.price_month : prices?.price_day)

export const priceTimes = (prices: Prices | undefined, count = 0): Prices => ({
  price_day: multiplyPrice(amountOf(prices, false), count),
  price_month: multiplyPrice(amountOf(prices, true), count),
})

export const priceText = (amount: Price, monthly = isMonthly.value) =>
  formatPricePerPeriod(amount, monthly ? 'month' : 'day')

export const megabytes = (size = 0) => formatSize(size, { fromUnit: 'MB' })

export const nodesWord = (count = 0) => t('нода|ноды|нод', count)

export const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0)
