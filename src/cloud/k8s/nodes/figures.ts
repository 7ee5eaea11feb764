import { formatPricePerPeriod, usePriceSwitch } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Price } from '@/service-definitions/k8s.v1'
import { formatSize } from '@/uikit/text/sizes'

const isMonthly = usePriceSwitch()

/** For the period of the price switch, unless told otherwise; 0 while it is unknown. */
export const amountOf = (price: Price | undefined, monthly = isMonthly.value) =>
  Number(monthly ? price?.price_month : price?.price_day) || 0

export const priceTimes = (price: Price, count = 0): Price => ({
  price_day: amountOf(price, false) * count,
  price_month: amountOf(price, true) * count,
})

export const priceText = (amount = 0, monthly = isMonthly.value) =>
  formatPricePerPeriod(amount, monthly ? 'month' : 'day')

export const megabytes = (size = 0) => formatSize(size, { fromUnit: 'MB' })

export const nodesWord = (count = 0) => t('нода|ноды|нод', count)

export const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0)
