import { connect } from '@/core/ports'
import { useAuthStore } from './auth'
import { usePushNotificationsStore } from './push'
import { onCustomerLeft } from './topicStore'

/** A step of the start-up: gives the floors below what they need of the session. */
export function connectSession() {
  const auth = useAuthStore()
  connect({
    confirmAccount: auth.confirmAccount,
    refreshToken: auth.refreshToken,
    onCustomerLeft,
    signOut: auth.expire,
    renewPushToken: () => usePushNotificationsStore().setToken(),
  })
}
