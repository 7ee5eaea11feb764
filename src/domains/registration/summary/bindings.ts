/*
 * Lists the targets that a new domain can be directed to, each with the part of the order's
 * options that brings it about. The choices come from the customer's plan, the list of servers and
 * the list of sites, as the stores hold them at the time of the call.
 */
import { useVpsListStore } from '@/cloud/servers'
import { t } from '@/core/text/i18n'
import type { RegisterRequest } from '@/service-definitions/domainRegistrar.v1'
import { DomainLinkType } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { useDomainStore } from '../../domainStore'
import { activeGift, type RegisterDomain } from '../registerDomain'

export interface Binding {
  value: string
  title: string
  /** What the order says for it. */
  options: Pick<NonNullable<RegisterRequest['options']>, 'site' | 'a_record'>
  props?: { disabled: boolean }
}

/** Where a new domain can lead; nowhere comes first. */
export function bindingsFor(domain: RegisterDomain): Binding[] {
  const { customer } = useCustomerStore()
  // A gift takes up a place too. With 10 sites in the plan and 9 in use, 10 > 9 leaves room for
  // one domain, but with a gift 10 > 10 is false.
  const hasRoom = customer.getPlanSites() > customer.getSitesCount() + (activeGift(domain) ? 1 : 0)
  const newSites: Binding = {
    value: DomainLinkType.EACH_NEW_SITE,
    title: t('Создать новый сайт для каждого домена'),
    options: { site: { new: true } },
    props: { disabled: !hasRoom || customer.isBlocked() || customer.isDomainParking() },
  }
  // A cloud plan gets no entry for new sites at all, while other customers see it disabled when
  // they can't use it. Servers without an address are skipped, since an `a_record` needs one.
  return [
    { value: DomainLinkType.NONE, title: t('Никуда не направлять'), options: {} },
    ...(customer.isCloudPlan() ? [] : [newSites]),
    ...useVpsListStore().vpsList.flatMap(({ id, display_name, ip_address }) =>
      ip_address ? { value: id, title: `${display_name} (${ip_address})`, options: { a_record: ip_address } } : [],
    ),
    ...useDomainStore().siteList.data.map(({ id, path }) => ({
      value: String(id),
      title: path,
      options: { site: { site_id: String(id) } },
    })),
  ]
}
