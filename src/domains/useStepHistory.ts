import { onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'

const stepsBefore = () => (history.state as { stepsBefore?: number } | null)?.stepsBefore ?? 0

/**
 * The phone's Back leads one step back, and closes an open dialog first. Each step calls `addStep` for an entry of its own in
 * the browser's history; `back` is called when the customer returns from there. False: there is no step to leave, and Back
 * goes on to the page before.
 */
export function useStepHistory(back: () => boolean) {
  const router = useRouter()
  let shown = stepsBefore()
  const stop = router.afterEach((to, from, failure) => {
    if (failure) return
    const isBack = to.path === from.path && stepsBefore() < shown
    shown = stepsBefore()
    if (isBack && !back()) router.back()
  })
  onScopeDispose(stop)

  return function addStep() {
    router.options.history.push(router.currentRoute.value.fullPath, { stepsBefore: ++shown })
  }
}
