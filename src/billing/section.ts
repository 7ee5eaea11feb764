import { defineSection } from '@/shell/defineSection'

export default defineSection({
  routes: [],
  texts: () => import('./en.json'),
})
