import { watch } from 'vue'
import { useRoute } from 'vue-router'
import { isFeatureEnabled } from '@/core/features'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { SettingsCommonNotificationTelegramModal, SettingsCommonPhoneVerifyModal } from '@/settings'
import { useDialog } from '@/uikit/dialogs/useDialog'

const routesWithTelegramOffer: unknown[] = ['cloud-index', 'cloud-databases-slug', 'cloud-servers-slug']

/** What the console asks of the customer when it opens: one thing at most. */
export function useStartupDialog() {
  const dialog = useDialog()
  const route = useRoute()
  const customerStore = useCustomerStore()

  let offersTelegram = false
  // However it is closed, it never comes again.
  watch(
    () => dialog.isOpen,
    (isOpen) =>
      !isOpen && offersTelegram && customerStore.ignoreNotice('showTelegramNotificationsModal', true, { reload: true }),
  )

  async function openFirstDue() {
    const { customer } = customerStore
    const phoneCookie = `phoneVerify_${customer.getId()}`
    const [isStaff, isEulaAccepted, isOfferAccepted, wasPhoneAsked] = await Promise.all([
      useAuthStore().isStaffLogin(),
      customer.isEulaAccepted(),
      customer.isOfferAccepted(),
      readCookie(phoneCookie),
    ])
    if (!isEulaAccepted || !isOfferAccepted) return // the shell asks for both, on every page

    const needsPhone = customer.isPhoneVerificationNeeded() && !customer.isFreeHosting()
    if (isFeatureEnabled('phone-verify-modal') && needsPhone && !isStaff && !wasPhoneAsked) {
      await writeCookie(phoneCookie, 'true', 1)
      return dialog.open(SettingsCommonPhoneVerifyModal, {})
    }

    offersTelegram =
      isFeatureEnabled('telegram-notifications-modal') &&
      !!customer.getUserNotice().showTelegramNotificationsModal &&
      routesWithTelegramOffer.includes(route.name)
    if (offersTelegram) dialog.open(SettingsCommonNotificationTelegramModal, {})
  }

  openFirstDue().catch((error: unknown) => console.warn('[cloud] start-up checks failed:', error))
  return dialog
}
