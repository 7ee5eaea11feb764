/** What the SEO tools and other sections use of the add-ons. */
import { defineAsyncComponent, type Component } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/* @__NO_SIDE_EFFECTS__ */
const lazy = <Content extends Component>(load: () => Promise<{ default: Content }>) =>
  defineAsyncComponent<Content>(withTexts(load, texts))

export const CloudservicesCommonConfirmationModal = lazy(
  () => import('./common/CloudservicesCommonConfirmationModal.vue'),
)
export const CloudservicesCommonPromo = lazy(() => import('./common/CloudservicesCommonPromo.vue'))
export const CloudservicesCommonRelatedServices = lazy(() => import('./common/CloudservicesCommonRelatedServices.vue'))
export const CloudservicesCommonFaq = lazy(() => import('./common/CloudservicesCommonFaq.vue'))
export type { RelatedService } from './common/blocks'
export { useRedisStore } from './keyvalue/redisStore'
export { useCloudservicesHead } from './common/head'
export { texts as addonTexts }
