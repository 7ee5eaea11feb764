import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  routes: [{ path: '/ftp', name: 'ftp', component: () => import('./FtpIndex.vue') }],
})
