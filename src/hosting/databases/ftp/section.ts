import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [{ path: '/ftp', name: 'ftp', component: () => import('./FtpIndex.vue') }],
})
