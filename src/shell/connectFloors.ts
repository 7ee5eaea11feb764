import type { Router } from 'vue-router'
import { connect } from '@/core/ports'
import { useAuthStore } from '@/session/auth'
import { showNotification } from '@/uikit/notifications'
import { GoalTracker, MetricsCounters } from './metrics'

/** Hands down what the lower floors need of the higher ones. */
export function connectFloors(router: Router) {
  const auth = useAuthStore()
  connect({
    refreshToken: auth.refreshToken,
    signOut: () => auth.logout(false),
    navigate: (path) => router.push(path),
    goToSignIn(how) {
      if (how === 'reload') location.replace('/login')
      else router.push('/login').catch(() => {})
    },
    showToast: showNotification,
    reportDuration: (goal, milliseconds) => MetricsCounters.writePageLoadDurationGoal(goal, Date.now() - milliseconds),
    reportGoal: GoalTracker.reachGoal,
  })
}
