import { defineSection } from '@/shell/sections/defineSection'
import { texts } from './texts'

export default defineSection({
  texts,
  routes: [{ path: '/cloudservices', name: 'cloudservices', component: () => import('./list/CloudservicesIndex.vue') }],
})
