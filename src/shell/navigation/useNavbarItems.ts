import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { isSectionOpen } from '../routing/access'
import { useNavbarMenu } from './useNavbarMenu'

export interface NavbarItem {
  title: string
  link: string
  icon: string
  /** For customers of the free plan the click opens the promotion instead of the section. */
  opensPromotion?: boolean
}

const ownLinks = new Set(
  'multiaccounts pay support cloud domains mail settings document dns services switchtopaid'.split(' '),
)
const partnerSections = new Set(['partnership', 'partners', 'promo', 'payout'])

/** What the navigation bar shows, and which of it is the current section. */
export function useNavbarItems() {
  const customerStore = useCustomerStore()
  const { menuItemsPaths } = useNavbarMenu()
  const route = useRoute()

  /** The items by their place in the bar; undefined where one is closed to the customer. */
  const places = computed<(NavbarItem | undefined)[]>(() => {
    const { customer } = customerStore
    const section = (path: string, title: string, icon: string, opensPromotion?: boolean) =>
      menuItemsPaths.value.has(path) && !customer.isRouteForbidden(path)
        ? { title, link: `/${path}`, icon, opensPromotion }
        : undefined

    const hasCloud = !customer.isFreeHosting() && customer.isVpsAvailable() && menuItemsPaths.value.has('vps')
    const hosting = {
      title: customer.isDedicatedServer() ? t('Сервер') : t('Хостинг'),
      link: customer.isCloudPlan() ? '/switchtopaid' : '/main',
      icon: 'hosting-24',
    }
    return [
      hasCloud ? { title: t('Облако'), link: '/cloud', icon: 'cloud-24' } : undefined,
      isFeatureEnabled('navbar-hosting') ? hosting : undefined,
      section('domains', t('Домены'), 'globe-24'),
      section('dns', 'DNS', 'dns-24'),
      section('mail', t('Почта'), 'mail-24', true),
      section('document', t('Документы'), 'documentFilledBriefcase-24'),
      section('partnership', t('Партнерство'), 'partnership-24'),
      section('support', t('Поддержка'), 'faq-24'),
      section('services', t('Услуги'), 'service-24'),
      section('settings', t('Настройки'), 'settings-24'),
    ]
  })
  const shown = (from?: number, to?: number) =>
    computed(() =>
      places.value
        .slice(from, to)
        .filter((item) => item !== undefined)
        .filter(({ link }) => isSectionOpen(link)),
    )

  const activeLink = computed(() => {
    const section = route.path.split('/')[1] ?? ''
    if (partnerSections.has(section)) return '/partnership'
    return ownLinks.has(section) ? `/${section}` : '/main'
  })

  return {
    items: shown(),
    /** What fits into the bar of a narrow screen, and what stands in its menu. */
    firstItems: shown(0, 3),
    otherItems: shown(3),
    activeLink,
  }
}
