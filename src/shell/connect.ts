import type { Router } from 'vue-router'
import { connect } from '@/core/ports'
import { showNotification } from '@/uikit/feedback/notifications'
import { GoalTracker, MetricsCounters } from './statistics/metrics'

/** A step of the start-up: gives the floors below what they need of the shell. */
export function connectShell(router: Router) {
  connect({
    navigate: (path) => router.push(path),
    goToSignIn(how) {
      if (how === 'reload') location.replace('/login')
      else router.push('/login').catch(() => {})
    },
    showToast: showNotification,
    reportDuration: (goal, milliseconds) => MetricsCounters.writePageLoadDurationGoal(goal, Date.now() - milliseconds),
    reportGoal: GoalTracker.reachGoal,
    setStatisticsUser: MetricsCounters.ymSetUserID,
  })
}
