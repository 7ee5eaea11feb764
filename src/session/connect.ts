import { connect } from '@/core/ports'
import { expectOtherAccount, forgetDrafts } from '@/core/storage/drafts'
import { useTabStore } from '@/core/storage/tabs'
import { AuthEvent, useAuthStore } from './auth'
import { usePushNotificationsStore } from './push'
import { onCustomerLeft } from './topicStore'

/** A step of the start-up: gives the floors below what they need of the session. */
export function connectSession() {
  const auth = useAuthStore()
  const tabs = useTabStore()
  for (const subscribe of [tabs.subscribe, tabs.subscribeAsMaster]) {
    subscribe('signedOut', forgetDrafts)
    subscribe('switched', () => expectOtherAccount(true))
  }
  // Sent before the switch itself, on which the other tabs load anew.
  auth.subscribe(AuthEvent.Switch, () => {
    expectOtherAccount(true)
    tabs.syncEvent({ name: 'switched' })
  })
  auth.subscribe(AuthEvent.Login, () => expectOtherAccount(false))
  connect({
    confirmAccount: auth.confirmAccount,
    refreshToken: auth.refreshToken,
    onCustomerLeft,
    signOut: auth.expire,
    renewPushToken: () => usePushNotificationsStore().setToken(),
  })
}
