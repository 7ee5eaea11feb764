import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/** The new owner of an account accepts the offer: `dialog.open(IndexCommonOfferModal, {}, { persistent: true })`. */
export const IndexCommonOfferModal = defineAsyncComponent(
  withTexts(() => import('./phone/IndexCommonOfferModal.vue'), texts),
)

/** Asks whether the account's phone is still the customer's, or adds or replaces it: a dialog's content. */
export const SettingsCommonPhoneVerifyModal = defineAsyncComponent(
  withTexts(() => import('./phone/SettingsCommonPhoneVerifyModal.vue'), texts),
)
