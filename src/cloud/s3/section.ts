import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/s3', component: () => import('./list/CloudS3List.vue') },
    { path: '/cloud/s3/create', component: () => import('./create/CloudS3Create.vue') },
    { path: '/cloud/s3/:slug', component: () => import('./page/CloudS3SlugPage.vue') },
    { path: '/cloud/s3/:slug/stats', component: () => import('./statistics/CloudS3SlugStats.vue') },
    { path: '/cloud/s3/:slug/settings', component: () => import('./settings/CloudS3SlugSettingsPage.vue') },
    {
      path: '/cloud/s3/:slug/files/:path*',
      name: 'cloud-s3-files',
      component: () => import('./files/CloudS3SlugFilesPage.vue'),
    },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [{ path: '/cloud/s3', load: async () => (await import('./cloudProduct')).storageProduct }],
})
