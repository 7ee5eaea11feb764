import { t } from '@/core/text/i18n'
import { roundTo, type NumberFormat } from './formatters'
import { formatRoubles } from './roubles'

/**
 * Roubles, or nothing while nobody has named them. An unknown price is no 0: it is said to be unknown, and orders nothing. Where
 * something may be free, one function decides it for the word "Бесплатно" and for the request.
 */
export type Price = number | undefined

/**
 * What an order takes: at once, and from then on. Shown by `CostLines`; what is named without a sum is unknown. `each` is
 * what a schedule takes every time, `later` a day's price once an offer has run out: both stand elsewhere before the order.
 */
export type Cost = Partial<Record<'now' | 'day' | 'month' | 'year' | 'each' | 'later', Price>>

/** A price as the back end sends it: a number, a text, or nothing. */
export const toPrice = (value: unknown): Price => {
  const price = typeof value === 'string' && !value.trim() ? NaN : Number(value ?? NaN)
  return Number.isFinite(price) ? price : undefined
}

/** A price in a record that has come: services leave out what is 0. Without its record it is unknown. */
export const priceIn = <Field extends string>(record: { [name in Field]?: unknown } | undefined, field: Field): Price =>
  record && toPrice(record[field] ?? 0)

/** 0.1 + 0.2 is 0.3. */
const exact = (sum: number) => roundTo(sum, 6)

/** A sum of which a part is unknown is unknown. */
export const addPrices = (prices: Price[]): Price =>
  prices.reduce<Price>((sum, price) => (sum === undefined || price === undefined ? undefined : exact(sum + price)), 0)

export const multiplyPrice = (price: Price, count: number): Price =>
  price === undefined ? undefined : exact(price * count)

export const unknownPriceText = (isLoading = false) => (isLoading ? t('Узнаём цену…') : t('Цена неизвестна'))

/** In the panel's language. */
export const formatPrice = (price: Price, format?: NumberFormat) =>
  price === undefined ? unknownPriceText() : formatRoubles(price, format)
