import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      // The guard leads on from this address itself.
      path: '/cloud',
      name: 'cloud-index',
      component: () => import('./layout/CloudIndexPage.vue'),
      meta: { framesOtherSections: true },
    },
    { path: '/cloud/create', component: () => import('./create/CloudCreatePage.vue') },
    { path: '/cloud/monitoring/:slug?', component: () => import('./monitoring/CloudMonitoringPage.vue'), props: true },
  ],
})
