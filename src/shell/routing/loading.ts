import { shallowRef } from 'vue'
import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'

/** A page has been asked for and isn't there yet. */
export const isPageLoading = shallowRef(false)

/** Called before the guards are added, since it is they that take the time. */
export function followLoading(router: Router) {
  router.beforeEach(() => void (isPageLoading.value = true))
  router.afterEach((_to, _from, failure) => {
    // Cancelled by another navigation, which is still on its way.
    if (!isNavigationFailure(failure, NavigationFailureType.cancelled)) isPageLoading.value = false
  })
  router.onError(() => void (isPageLoading.value = false))
}
