import { currentLocale } from '@/core/text/i18n'
import { formatMoney } from './formatters'

/** A sum as the language of the interface writes it. */
export const formatRoubles = (amount: unknown) => formatMoney(amount, 'RUB', { locale: currentLocale() })
