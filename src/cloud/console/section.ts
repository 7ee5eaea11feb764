import { defineAsyncComponent } from 'vue'
import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  texts: () => import('./en.json'),
  // The shell opens this door on every page: the menu itself travels when it is shown.
  doors: { cloudMenu: async () => defineAsyncComponent(() => import('./sidebar/CloudIndexSidebar.vue')) },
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
    { path: '/cloud/projects', redirect: '/cloud/projects/list' },
    { path: '/cloud/projects/list', component: () => import('./projects/list/CloudProjectsListPage.vue') },
    { path: '/cloud/projects/:slug', component: () => import('./projects/page/CloudProjectsSlugPage.vue') },
  ],
})
