import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  routes: [
    { path: '/cloud/lb', redirect: '/cloud/lb/list' },
    { path: '/cloud/lb/list', component: () => import('./list/CloudLbPagesList.vue') },
  ],
  texts,
  cloudProducts: [
    {
      path: '/cloud/lb/list',
      developersOnly: true,
      load: async () => (await import('./cloudProduct')).balancersProduct,
    },
  ],
})
