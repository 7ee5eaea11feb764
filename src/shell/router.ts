import {
  createRouter,
  createWebHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteRecordRaw,
} from 'vue-router'
import { isMissingScript } from '@/core/errorHandler'
import { clearErrorPage, showErrorPage } from './errorPage'
import {
  followNextAfterSignIn,
  redirectOlderServerPath,
  redirectPendingActionOrCloud,
  redirectPendingActionOrEntryPage,
  routeGuard,
} from './guards'
import { sections } from './sections'

/** Of addresses that only lead on. */
const noPage = { render: () => null }

const own: RouteRecordRaw[] = [
  { path: '/', component: noPage, beforeEnter: redirectPendingActionOrEntryPage },
  { path: '/main', component: () => import('./main/MainPage.vue'), beforeEnter: redirectPendingActionOrCloud },
  { path: '/vps/:slug*', redirect: redirectOlderServerPath },
  {
    path: '/login',
    name: 'login',
    component: () => import('@/session/signIn/SignInPage.vue'),
    meta: { layout: 'login' },
  },
  { path: '/logout', component: () => import('@/session/SignOutPage.vue'), meta: { layout: 'logout' } },
  { path: '/:path(.*)*', name: 'not-found', component: noPage },
]

export const router = createRouter({
  history: createWebHistory(),
  routes: [...sections.flatMap((section) => section.routes), ...own],
})

router.beforeEach(followNextAfterSignIn) // first: what it leads to loads the account itself
router.beforeEach(routeGuard)

// After a deployment the scripts of the old pages are gone; a page loaded anew knows the new ones.
router.onError((error, to, from) => {
  if (isMissingScript(error) && from.matched.length && navigator.onLine) location.assign(to.fullPath)
})

router.afterEach((to, from, failure) => {
  // Whoever asks for the page on which an error stands wants to see it again.
  if (failure && !isNavigationFailure(failure, NavigationFailureType.duplicated)) return
  if (to.name === 'not-found') showErrorPage(404)
  else clearErrorPage()
})
