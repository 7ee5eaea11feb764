import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/servers', redirect: '/cloud/servers/list' },
    { path: '/cloud/servers/:slug/settings', component: () => import('./settings/CloudServersSettingsPage.vue') },
    { path: '/cloud/servers/list', component: () => import('./list/CloudServersListPage.vue') },
    {
      path: '/cloud/servers/:slug',
      name: 'cloud-servers-slug',
      component: () => import('./page/CloudServersSlugPage.vue'),
    },
    {
      path: '/cloud/servers/:slug/stats',
      component: () => import('./statistics/CloudServersSlugStats.vue'),
      children: [
        { path: '', component: () => import('./statistics/CloudServersSlugStatsCharts.vue') },
        // The guard leads on from here to the charts.
        {
          path: 'process-list',
          component: () => import('./statistics/processes/CloudServersSlugStatsProcessList.vue'),
        },
      ],
    },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [{ path: '/cloud/servers/list', load: async () => (await import('./cloudProduct')).serversProduct }],
})
