import '../sections/sections.css'
import type { RouteRecordRaw } from 'vue-router'
import { redirectOlderServerPath, redirectPendingActionOrCloud, redirectPendingActionOrEntryPage } from './redirects'
import { sections } from '../sections/sections'

/** The panel behind the sign-in. */
export const pages: RouteRecordRaw[] = [
  // Leads on always.
  { path: '/', component: { render: () => null }, beforeEnter: redirectPendingActionOrEntryPage },
  { path: '/main', component: () => import('../main/MainPage.vue'), beforeEnter: redirectPendingActionOrCloud },
  { path: '/vps/:slug*', redirect: redirectOlderServerPath },
  ...sections.flatMap((section) => section.routes),
]
