import { isFeatureEnabled } from '@/core/features'
import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  doors: { hostingInfo: async () => (await import('./infoStore')).useInfoStore() },
  routes: [
    {
      path: '/info',
      component: () => import('./InfoSectionPage.vue'),
      children: [
        { path: '', redirect: () => (isFeatureEnabled('info-load') ? '/info/load' : '/info/account') },
        {
          path: 'load/:source?/:mode?',
          name: 'info-load',
          component: () => import('./load/InfoLoadPage.vue'),
          props: ({ params }) => ({ source: params.source || undefined, mode: params.mode || undefined }),
        },
        { path: 'account', name: 'info-account', component: () => import('./account/InfoAccountPage.vue') },
        { path: 'server', name: 'info-server', component: () => import('./InfoServerPage.vue') },
      ],
    },
    {
      path: '/server',
      component: () => import('./dedicated/ServerSectionPage.vue'),
      children: [
        { path: '', redirect: '/server/info' },
        { path: 'info', name: 'server-info', component: () => import('./dedicated/ServerInfoPage.vue') },
        { path: 'stats', name: 'server-stats', component: () => import('./dedicated/ServerStatsPage.vue') },
      ],
    },
  ],
})
