import { isFeatureEnabled } from '@/core/features'
import { defineSection, withTexts } from '@/shell/sections/defineSection'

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
        {
          path: 'ip/:ip?',
          name: 'sites-ip',
          component: withTexts(
            () => import('./ip/SitesIpManagement.vue'),
            () => import('./ip/en.json'),
          ),
          props: ({ params }) => ({ ipToScroll: params.ip }),
          beforeEnter: ({ query }) => isFeatureEnabled('ip-management') || { path: '/sites', query, replace: true },
        },
      ],
    },
    {
      path: '/cms',
      name: 'cms',
      component: withTexts(
        () => import('./cms/CmsIndexPage.vue'),
        () => import('./cms/en.json'),
      ),
    },
  ],
})
