import { t } from '@/core/text/i18n'
import type { useCustomerStore } from '@/session/customer'
import { formatNumber } from '@/uikit/text/formatters'

/** A plan's quota: plans count in thousands, not in 1,024s. */
export function formatQuota(megabytes: number) {
  if (!Number.isFinite(megabytes)) return '∞'
  const [value, unit] = megabytes >= 1_000_000 ? [megabytes / 1_000_000, t('ТБ')] : [megabytes / 1000, t('ГБ')]
  return `${formatNumber(value, { fraction: 1 })}\u00A0${unit}`
}

export const isQuotaReached = (customer: ReturnType<typeof useCustomerStore>['customer']) =>
  customer.getPlanMailQuota() > 0 && customer.getMailSize() >= customer.getPlanMailQuota()
