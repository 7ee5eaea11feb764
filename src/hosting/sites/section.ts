import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  doors: {
    sites: async () => (await import('./sitesStore')).useSitesStore(),
    terminal: async () => (await import('./terminal/IndexCommonTerminal.vue')).default,
  },
  routes: [
    {
      path: '/sites',
      component: () => import('./SitesPage.vue'),
      children: [
        { path: '', name: 'sites-index', component: () => import('./list/SitesIndexSitesList.vue') },
        // Dedicated addresses have no page yet; links to it lead to the sites all the same.
        { path: 'ip/:ip?', redirect: ({ query }) => ({ path: '/sites', query }) },
      ],
    },
  ],
})
