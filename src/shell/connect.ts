import { START_LOCATION, type Router } from 'vue-router'
import { parseAddress } from '@/core/links/addresses'
import { connect } from '@/core/ports'
import { showNotification } from '@/uikit/feedback/notifications'
import { signInFor } from './routing/guards'
import { MetricsCounters } from './statistics/metrics'

/** The sign-in has just led to this page, and here the session has ended again: the next sign-in mustn't lead back to it. */
const isBackFromSignIn = () =>
  performance.now() < 60_000 && parseAddress(document.referrer)?.pathname.startsWith('/login') === true

/** The page that the customer wants. With yesterday's session a bookmark is refused before the router has arrived there. */
function wantedPath({ currentRoute }: Router) {
  const { pathname, search, hash } = location
  const { name, query, fullPath } = currentRoute.value
  if (name === 'login') return String(query.next ?? '/') // the guard has found the session gone, and was faster
  return currentRoute.value === START_LOCATION ? pathname + search + hash : fullPath
}

/** A step of the start-up: gives the floors below what they need of the shell. */
export function connectShell(router: Router) {
  connect({
    navigate: (path) => router.push(path),
    goToSignIn(how) {
      const signIn = signInFor(isBackFromSignIn() ? '/' : wantedPath(router))
      if (how === 'reload') location.replace(router.resolve(signIn).href)
      else router.push(signIn).catch(() => {})
    },
    showToast: showNotification,
    reportDuration: (goal, milliseconds) => MetricsCounters.writePageLoadDurationGoal(goal, Date.now() - milliseconds),
    setStatisticsUser: MetricsCounters.ymSetUserID,
  })
}
