import { connect } from '@/core/ports'
import { forgetDrafts, linkDrafts, type AccountSwitch } from '@/core/storage/drafts'
import { useTabStore } from '@/core/storage/tabs'
import { useAuthStore } from './auth'
import { usePushNotificationsStore } from './push'
import { onCustomerLeft } from './topicStore'

/** A step of the start-up: gives the floors below what they need of the session. */
export function connectSession() {
  const auth = useAuthStore()
  const tabs = useTabStore()
  for (const subscribe of [tabs.subscribe, tabs.subscribeAsMaster]) {
    subscribe('signedOut', forgetDrafts)
    subscribe('switched', (accounts) => linkDrafts(accounts as AccountSwitch))
  }
  connect({
    confirmAccount: auth.confirmAccount,
    refreshToken: auth.refreshToken,
    onCustomerLeft,
    signOut: auth.expire,
    renewPushToken: () => usePushNotificationsStore().setToken(),
  })
}
