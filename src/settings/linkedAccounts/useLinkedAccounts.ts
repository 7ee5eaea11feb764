import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { usePayment } from '@/billing'
import { useResource } from '@/core/changes/useResource'
import { isAppError } from '@/core/errors/errors'
import { useService } from '@/core/services'
import { AccountsService } from '@/session/accounts'
import { useAuthStore } from '@/session/auth'
import type { MultiAccount } from '@/session/billingAccounts'
import { useCustomerStore } from '@/session/customer'
import { MetricsCounters } from '@/shell/statistics/metrics'
import { useRunning } from '@/uikit/actions/useRunning'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import MultiaccountsCommonConfirmPasswordModal from './MultiaccountsCommonConfirmPasswordModal.vue'

/** The accounts of the group, and what takes the session of one of them: switching to it and paying into it. */
export function useLinkedAccounts(dialog: Dialog) {
  const service = useService(AccountsService)
  const router = useRouter()
  const payment = usePayment()
  const { customer } = useCustomerStore()

  /** One account alone is no group. */
  const accounts = computed(() => (service.multiAccounts.length > 1 ? [...service.getLoadedMultiAccounts()] : []))
  /** The accounts themselves stand in the service, which the header uses too. */
  const loading = useResource({ read: () => service.getMultiAccounts({ share: false }) })
  /** Reads the list again after a change, and says so if that fails. */
  const reload = () => loading.change(async () => {})

  const confirmAccess = (account: MultiAccount, onClose?: () => unknown) =>
    dialog.open(MultiaccountsCommonConfirmPasswordModal, { account, onClose })

  const { run } = useRunning()
  /** The account whose session is being asked for. */
  const busyLogin = ref<string>()
  /** If the account asks for its changed password first, the action runs again once that is typed. */
  const withAccess = (account: MultiAccount, action: () => Promise<unknown>) =>
    run(async () => {
      busyLogin.value = account.login
      try {
        await action()
      } catch (error) {
        if (!isAppError(error) || error.code !== 'TARGET_PASSWORD_REQUIRED') throw error
        confirmAccess(account, () => void withAccess(account, action))
      } finally {
        busyLogin.value = undefined
      }
    })

  function topUp(account: MultiAccount) {
    MetricsCounters.writeGoal('multiaccounts-pay-button-click')
    const primary = accounts.value.find((other) => other.isPrimary())
    if (primary && !primary.isEuropean() && !account.isEuropean())
      return withAccess(account, async () => {
        const token = await useAuthStore().switchUser(account.login)
        void payment.open({ multiAccount: { token, isVps: account.serviceTypeIsVps() } }).then(reload)
      })
    // The payment dialog knows only the Russian ways to pay.
    if (account.login === customer.getLogin()) return router.push('/pay')
    return withAccess(account, () => service.switchAccount(account, '/pay'))
  }

  const switchTo = (account: MultiAccount) => withAccess(account, () => service.switchAccount(account))

  return { accounts, loading, reload, busyLogin, confirmAccess, topUp, switchTo }
}
