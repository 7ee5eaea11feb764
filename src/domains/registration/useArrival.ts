import { onActivated, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useService } from '@/core/services'
import { PendingActionQueue, PendingActionType } from '@/shell/routing/pendingActions'
import { MetricsCounters } from '@/shell/statistics/metrics'
import { reachStep } from './registerDomain'

/**
 * How the customer has come to the registration. `takeName` gets the name that a link has brought, and whether its visitor
 * chose it before signing in: then he has pressed "continue" already.
 */
export function useArrival(takeName: (fqdn: string, wasBegun: boolean) => unknown) {
  const route = useRoute()
  const router = useRouter()

  function readLink() {
    const { fqdn } = route.params
    if (route.name !== 'domains-register' || !fqdn || typeof fqdn !== 'string') return
    const wasBegun = Boolean(useService(PendingActionQueue).take(PendingActionType.DomainRegistration))
    void router.replace('/domains/register')
    return takeName(fqdn, wasBegun)
  }
  watch(() => route.params.fqdn, readLink, { immediate: true })

  onActivated(async () => {
    MetricsCounters.writeGoal('cp:domains:register(page-load)')
    reachStep('cp_domains_register_open')
    const source = route.query.utm_source
    if (source && typeof source === 'string') MetricsCounters.writeGoal(source)
    if (!(await MetricsCounters.getCookie('return_to_register'))) return
    MetricsCounters.writeGoal('return_to_register')
    await MetricsCounters.removeCookie('return_to_register')
  })
}
