import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/** The new owner of an account accepts the offer: `dialog.open(IndexCommonOfferModal, {}, { persistent: true })`. */
export const IndexCommonOfferModal = defineAsyncComponent(
  withTexts(() => import('./phone/IndexCommonOfferModal.vue'), texts),
)
