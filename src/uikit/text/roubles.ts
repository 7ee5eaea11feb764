import { currentLocale } from '@/core/text/i18n'
import { formatMoney, type NumberFormat } from './formatters'

/** A sum as the language of the interface writes it. */
export const formatRoubles = (amount: unknown, format?: NumberFormat) =>
  formatMoney(amount, 'RUB', { ...format, locale: currentLocale() })

/** The same for a sum that may be unknown, which is not 0 ₽. */
export const formatKnownRoubles = (amount: number | undefined) => (amount === undefined ? '—' : formatRoubles(amount))
