import { onScopeDispose, ref } from 'vue'
import { outcomeOf } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError } from '@/core/errors/errors'
import { showErrorPage } from '../routing/errorPage'

/** Shows the error page in place of a page whose load has failed, unless the customer has left it by now. */
export function failPage(error: unknown, isLeft = false) {
  GlobalErrorHandler.handleIfThrowable(error)
  if (isLeft || outcomeOf(error) === 'left') return
  console.error('The page did not load:', String(error))
  showErrorPage(500)
}

/**
 * Runs a page's load; a failure ends on the error page. The load calls `stopIfLeft` before each further step, or it would
 * take the stores away from the page that is open by then.
 */
export function usePageLoad(load: (stopIfLeft: () => void) => Promise<unknown>) {
  const isLoaded = ref(false)
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  load(() => {
    if (isLeft) throw createAbortError()
  }).then(
    () => (isLoaded.value = true),
    (error: unknown) => failPage(error, isLeft),
  )
  return isLoaded
}
