import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/cloud/ai',
      component: () => import('./CloudAiSectionPage.vue'),
      children: [
        { path: '', component: () => import('./dashboard/CloudAiDashboard.vue') },
        { path: 'api-keys', component: () => import('./keys/CloudAiApiKeysIndex.vue') },
        { path: 'playground', component: () => import('./playground/CloudAiPlaygroundIndex.vue') },
      ],
    },
  ],
})
