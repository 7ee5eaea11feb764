import { isFeatureEnabled } from '@/core/features'
import { readCookie, writeCookie } from '@/core/storage/cookies'
import { useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { SettingsCommonPhoneVerifyModal } from '@/settings'
import { useDialog } from '@/uikit/dialogs/useDialog'

/** What the console asks of the customer when it opens: one thing at most. */
export function useStartupDialog() {
  const dialog = useDialog()
  const customerStore = useCustomerStore()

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
  }

  openFirstDue().catch((error: unknown) => console.warn('[cloud] start-up checks failed:', error))
  return dialog
}
