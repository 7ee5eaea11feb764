import { connect } from '@/core/ports'
import { useService } from '@/core/services'
import { AuthEvent, useAuthStore } from '@/session/auth'
import { useCustomerStore } from '@/session/customer'
import { onCustomerLeft } from '@/session/topicStore'
import { useNotifications } from '@/uikit/feedback/notifications'
import { useEmitter, type LiveEvent } from '../emitter'
import { PendingActionQueue } from './pendingActions'
import { refreshScreenData } from '../frame/screenData'

/** Written by a tab in which somebody has signed in to another account. */
const newAccountKey = '__zorun_login_new_account'

// Safari keeps whole pages in its history and shows them as they were left: of somebody who has signed out since, with
// requests that were cut, with yesterday's balance. Other browsers load the panel anew.
window.addEventListener('pageshow', ({ persisted }) => {
  if (!persisted) return
  connect({ refreshToken: () => Promise.resolve() }) // the answer would be lost with this page, and the old token is revoked
  document.documentElement.style.visibility = 'hidden' // without a height the page would forget its place
  scrollTo(history.state?.scroll ?? {}) // which Safari has left already
  location.reload()
})

/** Keeps the page in step with the session and with what happens to the account elsewhere. */
export function followSession() {
  const auth = useAuthStore()
  const emitter = useEmitter()

  onCustomerLeft(() => {
    useService(PendingActionQueue).clear()
    useNotifications().resetNotifications()
  })
  auth.subscribe(AuthEvent.Switch, refreshScreenData)
  // A sign-in too may follow another session: the connection must not go on telling of that account.
  auth.subscribe([AuthEvent.Login, AuthEvent.Switch, AuthEvent.RefreshToken], emitter.restart)
  auth.subscribe(AuthEvent.Logout, emitter.stop)

  emitter.on(followAccount)
  void auth.isAuthorized().then((isAuthorized) => isAuthorized && emitter.start())

  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === newAccountKey && newValue === 'true') location.reload()
  })
}

function followAccount({ name }: LiveEvent) {
  const customerStore = useCustomerStore()
  if (name === 'customer.cp.cache.generate') {
    // The account has arrived on its new server: nothing on the page holds any more.
    if (customerStore.customer.isMoving()) void customerStore.clearCache().finally(() => location.reload())
    else setTimeout(() => customerStore.reloadCustomer(true), 1000)
  }
  if (name === 'customer.blocked') void customerStore.clearCache()
  if (['vps.create', 'vps.remove', 'vps.snapshot.restore.finished'].includes(name)) refreshScreenData()
}
