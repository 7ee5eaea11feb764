import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/registry', redirect: '/cloud/registry/list' },
    { path: '/cloud/registry/list', component: () => import('./list/CloudRegistryListPage.vue') },
    { path: '/cloud/registry/create', component: () => import('./create/CloudRegistryCreatePage.vue') },
    { path: '/cloud/registry/list/:slug', component: () => import('./page/CloudRegistryPage.vue') },
    { path: '/cloud/registry/list/:slug/tokens', component: () => import('./tokens/CloudRegistryTokensPage.vue') },
    {
      path: '/cloud/registry/list/:slug/settings',
      component: () => import('./settings/CloudRegistrySettingsPage.vue'),
    },
    { path: '/cloud/registry/list/:slug/stats', component: () => import('./statistics/CloudRegistryStatsPage.vue') },
    {
      path: '/cloud/registry/list/:slug/repository/:name+',
      component: () => import('./tags/CloudRegistryRepositoryPage.vue'),
    },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [
    {
      path: '/cloud/registry/list',
      isForDevelopers: true,
      load: async () => (await import('./cloudProduct')).registryProduct,
    },
  ],
})
