import {
  createRouter,
  createWebHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
} from 'vue-router'
import { nextTask } from '@/uikit/browser/nextTask'
import { isMissingScript } from '@/core/errors/errorHandler'
import { followLocale } from '@/core/text/language'
import { useAuthStore } from '@/session/auth'
import { clearErrorPage, showErrorPage } from './errorPage'
import { followNextAfterSignIn, routeGuard } from './guards'
import { followLoading } from './loading'
import { scrollBehavior } from './scrollBehavior'

export const router = createRouter({
  history: createWebHistory(),
  sensitive: true, // as the guard's rules are: /pay/HISTORY must not open a page that is closed
  scrollBehavior,
  routes: [
    {
      path: '/login',
      name: 'login',
      component: () => import('@/session/signIn/SignInPage.vue'),
      meta: { layout: 'login' },
    },
    { path: '/logout', component: () => import('@/session/SignOutPage.vue'), meta: { layout: 'logout' } },
    { path: '/:path(.*)*', name: 'not-found', component: { render: () => null } },
  ],
})

/** The sections, and all that belongs to them, load for signed-in customers alone. */
let hasPages = false
async function addPages(to: RouteLocationNormalized) {
  if (hasPages || to.name !== 'not-found' || !(await useAuthStore().isAuthorized())) return
  const { pages } = await import('./pages')
  if (!hasPages) pages.forEach((page) => router.addRoute(page))
  hasPages = true
  await nextTask() // there are hundreds of routes
  return to.fullPath // matched anew, now that there are pages
}

/** The address's screens travel while the guard waits for the account. The router itself reports a failure. */
async function sendForScreens(to: RouteLocationNormalized) {
  const { matched } = to.path === '/' && hasPages ? router.resolve('/main') : to
  for (const { components } of matched) {
    if (typeof components?.default !== 'function') continue
    ;(components.default as () => Promise<unknown>)().catch(() => {})
    await nextTask() // asking for a hundred files takes a phone one
  }
}

followLoading(router)
router.beforeEach(followLocale)
router.beforeEach(followNextAfterSignIn) // first: what it leads to loads the account itself
router.beforeEach(addPages)
router.beforeEach((to) => void sendForScreens(to))
router.beforeEach(routeGuard)

// After a deployment the scripts of the old pages are gone; a page loaded anew knows the new ones. Where only the line has
// failed, the browser's own error page would take the panel's place.
router.onError(async (error, to, from) => {
  if (!isMissingScript(error) || !from.matched.length) return
  const answers = await fetch(to.fullPath, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )
  if (answers && router.currentRoute.value === from) location.assign(to.fullPath)
})

router.afterEach((to, from, failure) => {
  // Whoever asks for the page on which an error stands wants to see it again.
  if (failure && !isNavigationFailure(failure, NavigationFailureType.duplicated)) return
  if (to.name === 'not-found') showErrorPage(404)
  else clearErrorPage()
})
