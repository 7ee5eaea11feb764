import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'

/** Every tab of the section, by the name of its route. */
export function domainTabs() {
  const { customer } = useCustomerStore()
  const canOrder = !customer.isBlocked() && isFeatureEnabled('domain-registration')
  return [
    { name: 'domains-index', to: '/domains', title: t('Мои домены'), goal: 'tab-domains-list', isOffered: true },
    {
      name: 'domains-register',
      to: '/domains/register',
      title: t('Регистрация доменов'),
      goal: 'tab-domains-register',
      isOffered: canOrder,
    },
    {
      name: 'domains-transfer-zorun',
      to: '/domains/transfer-zorun',
      title: t('Перенос доменов в Zorun'),
      goal: 'tab-domains-transfer',
      isOffered: canOrder && customer.isSNG(),
    },
    {
      name: 'domains-administrator',
      to: '/domains/administrator',
      title: t('Администраторы'),
      goal: 'tab-domains-administrator',
      isOffered: isFeatureEnabled('domain-administrators'),
    },
  ]
}

/** The tabs that this customer gets. Empty if only the domain list would be left. */
export function offeredTabs() {
  const hasBar =
    isFeatureEnabled('domain-management') &&
    (isFeatureEnabled('domain-registration') || isFeatureEnabled('domain-administrators'))
  return hasBar ? domainTabs().filter(({ isOffered }) => isOffered) : []
}
