import '../sections/sections.css'
import type { RouteRecordRaw } from 'vue-router'
import { redirectOlderServerPath, redirectPendingActionOrCloud, redirectPendingActionOrEntryPage } from './redirects'
import { sections } from '../sections/sections'

const routes = sections.flatMap((section) => section.routes)
const frameOf = ({ path }: RouteRecordRaw) =>
  routes.find((frame) => frame.meta?.framesOtherSections && path.startsWith(`${frame.path}/`))

function withFramed(route: RouteRecordRaw) {
  const children = routes.filter((other) => frameOf(other) === route)
  return (children.length ? { ...route, children } : route) as RouteRecordRaw
}

/** The panel behind the sign-in. */
export const pages: RouteRecordRaw[] = [
  // Never shown: it always redirects.
  { path: '/', component: { render: () => null }, beforeEnter: redirectPendingActionOrEntryPage },
  { path: '/main', component: () => import('../main/MainPage.vue'), beforeEnter: redirectPendingActionOrCloud },
  { path: '/vps/:slug*', redirect: redirectOlderServerPath },
  ...routes.filter((route) => !frameOf(route)).map(withFramed),
]
