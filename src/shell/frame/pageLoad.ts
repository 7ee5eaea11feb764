import { onScopeDispose, ref } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createAbortError, isAbortError } from '@/core/errors/errors'
import { showErrorPage } from '../routing/errorPage'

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
    (error: unknown) => {
      if (GlobalErrorHandler.isThrowable(error)) GlobalErrorHandler.handleError(error)
      else if (!isLeft && !isAbortError(error)) {
        console.error('[usePageLoad] The page did not load:', String(error))
        showErrorPage(500)
      }
    },
  )
  return isLoaded
}
