import type { RouteLocationNormalized } from 'vue-router'
import { isFeatureEnabled } from '@/core/features'
import { defineSection } from '@/shell/sections/defineSection'

const needsOnDemand = ({ query }: RouteLocationNormalized) =>
  isFeatureEnabled('backup-on-demand') || { path: '/backup', query }

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/backup',
      component: () => import('./BackupSectionPage.vue'),
      children: [
        { path: '', name: 'backup-index', component: () => import('./BackupIndexTab.vue') },
        {
          path: 'manual',
          name: 'backup-manual',
          component: () => import('./manual/BackupManualTab.vue'),
          beforeEnter: needsOnDemand,
        },
        {
          path: 'history',
          name: 'backup-history',
          component: () => import('./history/BackupHistoryTab.vue'),
          beforeEnter: needsOnDemand,
        },
      ],
    },
  ],
})
