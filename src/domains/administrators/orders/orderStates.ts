import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import type { ChangeAdministratorOrder } from '@/service-definitions/vinta.v1'

interface OrderState {
  label: string
  color: 'warning' | 'info' | 'success' | 'error'
  /** Leads to the statement, to the order's own page, or to a new order for the same domains. */
  opens?: boolean
}

function outcome(order: ChangeAdministratorOrder): OrderState | undefined {
  const opens = isFeatureEnabled('esia')
  if (order.new_admin_pending) return { label: t('Ждём новые данные'), color: 'info', opens }
  if (order.completed) return { label: t('Заявка обработана'), color: 'success' }
  if (order.declined || order.canceled) return { label: t('Заявка отменена'), color: 'error' }
  if (order.current_admin_pending) return { label: t('Подтвердите передачу'), color: 'warning', opens }
  return order.expired ? { label: t('Срок истёк'), color: 'error', opens: true } : undefined
}

/** Whether the order is open for one of these domains: then no other can be made for it. */
export const isOpenFor = (fqdns: string[], order: ChangeAdministratorOrder) =>
  Boolean(order.pending || order.new_admin_pending || order.current_admin_pending || order.approved) &&
  order.fqdn.some((name) => fqdns.includes(name))

/** An order may wait for its statement and be in one of the other states too. */
export function orderStates(order: ChangeAdministratorOrder): OrderState[] {
  const waiting: OrderState = { label: t('Ожидает оформления'), color: 'warning', opens: true }
  return [order.pending || order.approved ? waiting : undefined, outcome(order)].flatMap((state) => state ?? [])
}
