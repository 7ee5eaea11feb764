import { currentLocale } from '@/core/text/i18n'
import { formatMoney, type NumberFormat } from './formatters'

/** A sum as the language of the interface writes it. */
export const formatRoubles = (amount: unknown, format?: NumberFormat) =>
  formatMoney(amount, 'RUB', { ...format, locale: currentLocale() })
