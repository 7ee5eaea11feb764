import { currentLocale } from '@/core/text/i18n'
import { formatMoney } from '@/uikit/text/formatters'

export const ownRowId = 'new-year-promo-self'

export const scrollToOwnRow = () => document.getElementById(ownRowId)?.scrollIntoView({ behavior: 'smooth' })

export const roubles = (amount = 0) => formatMoney(amount, 'RUB', { locale: currentLocale() })
