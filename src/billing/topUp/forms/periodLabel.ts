import { t } from '@/core/text/i18n'

/** "1 год хостинга", "3 месяца VPS"; without months: any amount. */
export function getPeriodLabel(months: number | null | undefined, isCloud: boolean) {
  if (!months) return t('Произвольная сумма')
  const product = isCloud ? t('VPS') : t('хостинга')
  const years = months / 12
  const period = Number.isInteger(years)
    ? `${years} ${t('год|года|лет', years)}`
    : `${months} ${t('месяц|месяца|месяцев', months)}`
  return `${period} ${product}`
}
