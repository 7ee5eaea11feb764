import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [],
  texts: () => import('./en.json'),
  cloudProducts: [
    { path: '/cloud/network-drives/list', load: async () => (await import('./cloudProduct')).drivesProduct },
  ],
})
