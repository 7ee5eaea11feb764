import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  routes: [
    { path: '/cloud/lb', redirect: '/cloud/lb/list' },
    { path: '/cloud/lb/list', component: () => import('./list/CloudLbPagesList.vue') },
    { path: '/cloud/lb/create', component: () => import('./create/CloudLbCreatePage.vue') },
    { path: '/cloud/lb/list/:slug', component: () => import('./page/CloudLbBalancerPage.vue') },
    { path: '/cloud/lb/list/:slug/groups/create', component: () => import('./groups/CloudLbGroupCreatePage.vue') },
    { path: '/cloud/lb/list/:slug/stats', component: () => import('./statistics/CloudLbStatsPage.vue') },
  ],
  texts,
  cloudProducts: [
    {
      path: '/cloud/lb/list',
      isForDevelopers: true,
      load: async () => (await import('./cloudProduct')).balancersProduct,
    },
  ],
})
