import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [
    {
      path: '/crontab',
      component: () => import('./CrontabPage.vue'),
      meta: { keepsScroll: true },
      children: [
        { path: '', redirect: '/crontab/master' },
        { path: 'master', name: 'crontab-master', component: () => import('./tasks/CrontabMaster.vue') },
        { path: 'manual', name: 'crontab-manual', component: () => import('./tasks/CrontabManual.vue') },
        { path: 'jobs', name: 'crontab-jobs', component: () => import('./jobs/CrontabJobs.vue') },
      ],
    },
  ],
})
