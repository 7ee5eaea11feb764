import { t } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { measured } from '@/uikit/text/figures'
import { InfoLoadSource } from '../infoStore'

/** What the plan allows a day. */
export function limitOf(source: InfoLoadSource) {
  const { customer } = useCustomerStore()
  return source === InfoLoadSource.Sites ? customer.getPlanCp() : customer.getPlanMysqlCp()
}

/** The load, with its share of the limit if the plan has one. */
export function loadText(cp: number, limit: number) {
  const load = measured(cp, 'CP')
  if (!limit || !useCustomerStore().customer.isHostingGroup()) return load
  return `${load} ${t('({0}% от лимита)', [measured((cp * 100) / limit, '', { fraction: 1 })])}`
}

export function loadColor(cp: number, limit: number) {
  const percent = limit ? (cp * 100) / limit : 0
  return percent > 120 ? 'text-error' : percent > 75 ? 'text-warning' : 'text-success'
}
