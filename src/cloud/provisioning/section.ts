import { defineSection } from '@/shell/sections/defineSection'

/** The form stays as it is while the address moves among these. */
const orderViews = ['marketplace/:view(.*)*', 'snapshot/:snapshotId', 'image/:imageId', ':configurationId?'].map(
  (path) => ({ path, component: { render: () => null } }),
)

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    {
      path: '/cloud/servers/create',
      component: () => import('./create/CloudServersCreate.vue'),
      children: orderViews,
      meta: { keepsScroll: true },
    },
  ],
})
