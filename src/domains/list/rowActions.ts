/** What can be done with a domain or a subdomain of the list. */
import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import { SslStatus } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { isPageOpen } from '@/shell/routing/access'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { documentActions } from '../documents/documentActions'
import type { Domain, Subdomain } from '../domainModel'
import {
  isDomainExcludedFromSelection,
  isNationalZone,
  isTechnicalDomain,
  isValidWildcard,
  zoneOf,
} from '../domainRules'
import { useDomainStore } from '../domainStore'
import { canTransfer, isFree, isDomainManageable, isRegistrationPending } from './domainFacts'
import { expiryView } from './expiryView'
import { administratorDataTicket, authInfoTicket, changeAdministratorTicket } from './tickets'

/** What a row asks of its list. */
export type RowRequest =
  | 'add-subdomain'
  | 'renew'
  | 'confirm'
  | 'delete'
  | 'show-ssl'
  | 'zorun-transfer'
  | 'auth-info-check'
  | 'order-certificate'
  | 'order-voucher'
  | 'move'
  | 'blocked'
  | 'cancel-registration'
  | 'cancel-transfer'
type Ask = (request: RowRequest) => void

const when = (isOffered: unknown, action: RowAction) => (isOffered ? [action] : [])

/** A link as an action, left out if the page is closed to the customer. */
const link = (action: RowAction & { to: string }) => when(isPageOpen(action.to), action)

/** Not for free certificates on the cloud plan: they belong to hosting, which it hasn't got. */
export function showsSslMark(status: SslStatus) {
  if (status === SslStatus.Set || status === SslStatus.SelfSignedSet) return true
  return status !== SslStatus.None && !useCustomerStore().customer.isCloudPlan()
}

const certificateLink = (fqdn: string) =>
  isValidWildcard(fqdn) || isDomainExcludedFromSelection(fqdn)
    ? []
    : link({ title: t('SSL-сертификат'), icon: 'lock-16-outlined', to: `/domains/${encodeURIComponent(fqdn)}/ssl` })

function toolLinks(site: string) {
  const tool = (name: string, parameter: string, title: string, icon: string) =>
    isFeatureEnabled('cloudservices') && isFeatureEnabled(`cloudservices/${name}`)
      ? link({ title, icon, isRare: true, to: `/cloudservices/${name}?${parameter}=${encodeURIComponent(site)}` })
      : []
  return [
    ...tool('sitemap', 'domain', t('Генератор sitemap'), 'viewGrid-16-outlined'),
    ...tool('rank-tracker', 'domain', t('Отслеживание позиций'), 'chart-16-outlined'),
    ...tool('site-analyzer', 'url', t('Анализ сайта'), 'search-16-outlined'),
  ]
}

/** For a domain that is registered through the provider. */
function registrarActions({ fqdn, name }: Domain, ask: Ask): RowAction[] {
  const isNational = isNationalZone(zoneOf(fqdn))
  const controls = useDomainStore().getPersonControlsByDomainFqdn(fqdn)
  const isUnderReview = isNational && controls.some(({ person }) => !(person.is_normalized ?? true))
  const editor = `/domains/administrator?fqdn=${encodeURIComponent(name)}`
  const hasEditor = isNational && isFeatureEnabled('domain-administrators')
  return [
    {
      title: t('Изменить данные администратора'),
      icon: 'edit-16-outlined',
      to: hasEditor ? editor : changeAdministratorTicket(name),
    },
    { title: t('Запросить данные администратора'), icon: 'userInfo-16-outlined', to: administratorDataTicket(name) },
    ...when(isFeatureEnabled('domain-management') || isFeatureEnabled('domain-authcode'), {
      title: t('Получить AuthInfo-code'),
      icon: 'key-16-outlined',
      ...(isUnderReview ? { run: () => ask('auth-info-check') } : { to: authInfoTicket(name) }),
    }),
    ...documentActions((name) => ask(name === 'cert' ? 'order-certificate' : 'order-voucher')),
  ]
}

const removal = (title: string, ask: Ask): RowAction => ({
  title,
  icon: 'trash-16-outlined',
  isDanger: true,
  run: () => ask('delete'),
})

export function domainActions(domain: Domain, ask: Ask): RowAction[] {
  if (!domain.id) return []
  const { customer } = useCustomerStore()
  const zone = useDomainStore().getRegisterZoneById(domain.tld_id)
  const mayManage = isDomainManageable(domain)
  const mayRegister = isFeatureEnabled('domain-registration') && !customer.isBlocked()
  const canMove = !isTechnicalDomain(domain) && !isRegistrationPending(domain) && !domain.move_order_id

  const rare = [
    ...when(expiryView(domain, zone).renews, {
      title: t('Продлить'),
      icon: 'renew-16-outlined',
      run: () => ask('renew'),
    }),
    ...when(mayRegister && zone && isFree(domain), {
      title: t('Зарегистрировать'),
      icon: 'globe-16-outlined',
      to: `/domains/register/${encodeURIComponent(domain.name)}`,
    }),
    ...when(mayRegister && canTransfer(domain, zone), {
      title: t('Перенести в Zorun'),
      icon: 'install-16-outlined',
      run: () => ask('zorun-transfer'),
    }),
    ...link({ title: t('Почта'), icon: 'mail-16-outlined', to: `/mail/${domain.id}` }),
    ...toolLinks(domain.name),
    ...(domain.is_our ? registrarActions(domain, ask) : []),
    ...when(mayManage && canMove, {
      title: t('Передать на другой аккаунт'),
      icon: 'renewSwap-16-outlined',
      run: () => ask('move'),
    }),
    ...when(mayManage, removal(t('Удалить домен'), ask)),
  ]
  return [
    ...when(mayManage, { title: t('Добавить поддомен'), icon: 'plus-16-outlined', run: () => ask('add-subdomain') }),
    ...link({ title: t('Редактировать DNS'), icon: 'dns-24-outlined', to: `/dns/${domain.id}` }),
    ...certificateLink(domain.fqdn),
    ...rare.map((action) => ({ ...action, isRare: true })),
  ]
}

export const subdomainActions = (subdomain: Subdomain, domain: Domain, ask: Ask): RowAction[] => [
  ...certificateLink(subdomain.fullFqdn),
  ...when(isDomainManageable(domain), removal(t('Удалить поддомен'), ask)),
]
