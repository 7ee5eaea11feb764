import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    // The list and a cluster's own page.
    { path: '/cloud/k8s', redirect: '/cloud/k8s/list' },

    // Ordering and settings.

    // What a cluster holds.
  ],
  texts: () => import('./en.json'),
})
