import { useEventListener } from '@vueuse/core'

type Step = 'selectIdentity' | 'confirm'

/** Gives the confirmation an entry of its own in the browser's history, so that Back leads to the list of identities. */
export function useStepHistory(onMove: (step: Step | undefined) => void) {
  const { pathname } = location
  const currentStep = () => (history.state as { esiaStep?: Step } | null)?.esiaStep
  /** The router keeps its own state in the same entry. */
  const marked = (esiaStep: Step) => ({ ...(history.state as object), esiaStep })

  useEventListener('popstate', () => location.pathname === pathname && onMove(currentStep()))

  return {
    markSelectIdentity: () => history.replaceState(marked('selectIdentity'), ''),
    /** After a reload the entry is there already. */
    pushConfirm: () => currentStep() === 'confirm' || history.pushState(marked('confirm'), ''),
  }
}
