import { t } from '@/core/text/i18n'
import type { NumberFormat } from '@/uikit/text/formatters'
import { formatRoubles } from '@/uikit/text/roubles'

export type RatePeriod = 'hour' | 'day' | 'month' | 'year'

/** "46,50 ₽/день". The price of an hour is rounded up: what is charged is never more than what is shown. */
export function formatRate(amount: unknown, period: RatePeriod, format?: NumberFormat) {
  const word = { hour: t('час'), day: t('день'), month: t('месяц'), year: t('год') }[period]
  return `${formatRoubles(amount, { rounding: period === 'hour' ? 'ceil' : 'round', ...format })}/${word}`
}
