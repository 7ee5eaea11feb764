import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/cdn', component: () => import('./list/CloudCdnList.vue') },
    { path: '/cloud/cdn/list', redirect: '/cloud/cdn' },
    { path: '/cloud/cdn/create', component: () => import('./create/CloudCdnCreate.vue') },
    { path: '/cloud/cdn/list/:slug', component: () => import('./page/CloudCdnListSlugPage.vue') },
    { path: '/cloud/cdn/list/:slug/stats', component: () => import('./statistics/CloudCdnListSlugStats.vue') },
    { path: '/cloud/cdn/list/:slug/settings', component: () => import('./settings/CloudCdnListSlugSettingsPage.vue') },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [{ path: '/cloud/cdn', load: async () => (await import('./cloudProduct')).cdnProduct }],
})
