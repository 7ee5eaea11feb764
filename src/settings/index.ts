import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'
import { texts } from './texts'

/** Asks whether the account's phone is still the customer's, or adds or replaces it: a dialog's content. */
export const SettingsCommonPhoneVerifyModal = defineAsyncComponent(
  withTexts(() => import('./phone/SettingsCommonPhoneVerifyModal.vue'), texts),
)

/** Offers notices by Telegram: a dialog's content. Says `close` once they are on, else `dismiss`. */
export const SettingsCommonNotificationTelegramModal = defineAsyncComponent(
  withTexts(() => import('./notifications/telegram/SettingsCommonNotificationTelegramModal.vue'), texts),
)

/** Companies, banks and addresses as they are typed. `SuggestionField` says how. */
export const SuggestionField = defineAsyncComponent(withTexts(() => import('./suggestions/SuggestionField.vue'), texts))
export { hasSuggestions, useDadataStore } from './suggestions/dadataStore'
export * from './suggestions/suggestions'
export { useSettingsInfoStore } from './info/settingsInfoStore'
export type { OrganizationInfo } from './info/organizationInfo'
