import { computed, reactive, ref } from 'vue'
import { useVpsListStore } from '@/cloud/servers'
import { t } from '@/core/text/i18n'
import { DomainLinkType } from '@/service-definitions/domains.legacy'
import { useCustomerStore } from '@/session/customer'
import { isIpv4 } from '@/uikit/fields/validators'
import { useDomainStore } from '../domainStore'

interface Option {
  value: string
  title: string
  linkType: DomainLinkType
  target?: string
  props?: { disabled: boolean }
}

/** Where added domains lead. */
export function useBinding() {
  const { customer } = useCustomerStore()
  const store = useDomainStore()
  const vpsListStore = useVpsListStore()
  const { NONE, EACH_NEW_SITE, SITE_PATH, A_RECORD, EXIST_SITE } = DomainLinkType

  const canCreateSites = () =>
    !customer.isCloudPlan() &&
    !customer.isBlocked() &&
    !customer.isDomainParking() &&
    customer.hasFullPanelAccess() &&
    customer.getPlanSites() > customer.getSitesCount()

  const existing = computed((): Option[] => [
    ...vpsListStore.vpsList.flatMap(({ id, display_name, additional_ip_address }) => {
      const target = additional_ip_address?.find(isIpv4) // an A record takes no IPv6 subnet
      return target ? { value: `server ${id}`, title: `${display_name} (${target})`, linkType: A_RECORD, target } : []
    }),
    ...store.siteList.data.map(({ id, path }) => ({
      value: `site ${id}`,
      title: path,
      linkType: EXIST_SITE,
      target: String(id),
      props: { disabled: !customer.hasFullPanelAccess() },
    })),
  ])
  const newSite = (linkType: DomainLinkType, title: string): Option[] =>
    customer.isCloudPlan() ? [] : [{ value: linkType, title, linkType, props: { disabled: !canCreateSites() } }]
  const options = computed((): Option[] => [
    { value: NONE, title: t('Никуда не направлять'), linkType: NONE },
    ...newSite(EACH_NEW_SITE, t('Создать новый сайт для каждого домена')),
    ...newSite(SITE_PATH, t('Создать новый сайт и направить все домены на него')),
    ...existing.value,
  ])
  const isShown = computed(() => !customer.isDomainParking() && (existing.value.length > 0 || canCreateSites()))

  const choice = ref<string>(canCreateSites() ? EACH_NEW_SITE : NONE)
  /** Falls back to "nowhere" when the chosen site or server has been deleted. */
  const chosen = computed(
    () => (isShown.value && options.value.find(({ value }) => value === choice.value)) || options.value[0]!,
  )
  const value = computed({ get: () => chosen.value.value, set: (next) => (choice.value = next) })

  return reactive({ options, isShown, chosen, value })
}
