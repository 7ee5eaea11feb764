import { TimePeriod } from '@/core/constants'
import { t } from '@/core/text/i18n'

export { TimePeriod as StatsPeriod }

const names = ['HOUR', 'DAY', 'WEEK', 'MONTH', 'YEAR'] as const

/** The periods that most statistics offer. */
export const usualPeriods = [TimePeriod.Hour, TimePeriod.Day, TimePeriod.Week, TimePeriod.Month]

/** The period's name in the back ends. */
export const statsPeriodName = (period: TimePeriod) => names[period]

export const statsPeriodLabel = (period: TimePeriod) =>
  [t('За час'), t('За сутки'), t('За неделю'), t('За месяц'), t('За год')][period]

export function parseStatsPeriod(value: unknown): TimePeriod | undefined {
  if (value === undefined || value === null) return undefined
  const number = Number(value)
  return names[number] ? number : undefined
}

export function getStatsPeriodFromQuery(query: unknown, fallback: TimePeriod) {
  const value: unknown = Array.isArray(query) ? query[0] : query
  return value === '' ? fallback : (parseStatsPeriod(value) ?? fallback)
}
