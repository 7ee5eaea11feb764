/** For whom each banner shows. Its code and picture load only for them. */
import { defineAsyncComponent, h, type Component, type FunctionalComponent } from 'vue'
import { isFeatureEnabled } from '@/core/features'
import { useCustomerStore } from '@/session/customer'
import { useCustomerNotificationStore } from '@/session/notices'
import { withTexts } from '@/shell/sections/defineSection'

interface Offer {
  /** The name under which it is remembered that the customer has closed it. */
  notice: string
  /** For how many days it then stays away; the usual number where absent. */
  days?: number
  isFor: (customer: ReturnType<typeof useCustomerStore>['customer']) => boolean
}

function offer(load: () => Promise<{ default: Component }>, { notice, days, isFor }: Offer): FunctionalComponent {
  const Banner = defineAsyncComponent(withTexts(load, () => import('./en.json')))
  return () => {
    const notices = useCustomerNotificationStore()
    if (!notices.isEnabled(notice) || !isFor(useCustomerStore().customer)) return null
    return h(Banner, { onClose: () => notices.disable(notice, { expires: days }) })
  }
}

export const NewYear2026Offer = offer(() => import('./IndexCommonNewYear2026PromoBanner.vue'), {
  notice: 'new-year-2026-promo',
  days: 30,
  isFor: (customer) => customer.isNy2026PromoBannerAvailable(),
})

export const ServerAdministrationOffer = offer(
  () => import('./SupportIndexBannerSystemVpsAdministrationPromoBanner.vue'),
  {
    notice: 'vps-administration-promo',
    isFor: (customer) => customer.isCloudPlan(),
  },
)

export const CloudDatabaseOffer = offer(() => import('./MysqlCommonPromoBanner.vue'), {
  notice: 'cloud1RublePromoMysql',
  isFor: (customer) => isFeatureEnabled('cloud-promo') && customer.cloud1RublePromoIsAvailable(),
})
