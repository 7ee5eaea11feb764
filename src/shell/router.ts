import { createRouter, createWebHistory, type RouteRecordRaw } from 'vue-router'
import { clearErrorPage, showErrorPage } from './errorPage'
import { landed } from './landing'
import { sections } from './sections'

const own: RouteRecordRaw[] = [
  { path: '/', redirect: '/main' },
  { path: '/main', component: landed('shell/main/MainPage.vue') },
  {
    path: '/login',
    name: 'login',
    component: landed('session/signIn/SignInPage.vue'),
    meta: { layout: 'login' },
  },
  { path: '/logout', component: landed('session/SignOutPage.vue'), meta: { layout: 'logout' } },
  { path: '/:path(.*)*', name: 'not-found', component: { render: () => null } },
]

export const router = createRouter({
  history: createWebHistory(),
  routes: [...sections.flatMap((section) => section.routes), ...own],
})

router.afterEach((to, from, failure) => {
  if (failure) return
  if (to.name === 'not-found') showErrorPage(404)
  else clearErrorPage()
})
