import type { RouteRecordRaw } from 'vue-router'
import { defineSection } from '@/shell/sections/defineSection'

const certificatePage = () => import('./certificates/DomainsSslPage.vue')

/**
 * The pages inside the section's frame. Those that `frame/tabs.ts` names are its tabs; any other stands in their place.
 * Each is made once the frame has loaded the domain store.
 */
const pages: RouteRecordRaw[] = [
  { path: '', name: 'domains-index', component: () => import('./list/DomainsIndexTab.vue') },
  {
    path: 'administrator',
    name: 'domains-administrator',
    component: () => import('./administrators/DomainsAdministratorPage.vue'),
  },
  { path: ':fqdn/ssl', name: 'domains-ssl-index', component: certificatePage },
  { path: ':fqdn/ssl/install', name: 'domains-ssl-install', component: certificatePage },
  {
    path: 'register/:fqdn?',
    name: 'domains-register',
    component: () => import('./registration/DomainsRegisterTab.vue'),
  },
  {
    path: 'transfer-zorun',
    name: 'domains-transfer-zorun',
    component: () => import('./transfer/DomainsTransferTab.vue'),
  },
  {
    path: 'esia/:flow/:token',
    name: 'domains-esia-flow',
    component: () => import('./esia/pages/DomainsEsiaFlowPage.vue'),
  },
  {
    path: 'callback/esia',
    name: 'domains-esia-bind-callback',
    component: () => import('./esia/pages/DomainsEsiaCallback.vue'),
  },
  {
    path: 'esia/order/:orderId',
    name: 'domains-esia-change-administrator-order',
    component: () => import('./esia/orders/DomainsEsiaChangeOrder.vue'),
  },
  {
    path: 'esia/transfer/:token/:orderId',
    name: 'domains-esia-change-administrator-transfer',
    component: () => import('./esia/orders/DomainsEsiaChangeTransfer.vue'),
  },
]

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    { path: '/domains', component: () => import('./frame/DomainsIndexPage.vue'), children: pages },
    { path: '/dns/:id?', name: 'dns', component: () => import('./dns/page/DnsPage.vue') },
  ],
})
