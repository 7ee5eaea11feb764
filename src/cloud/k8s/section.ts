import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    // The list and a cluster's own page.
    { path: '/cloud/k8s', redirect: '/cloud/k8s/list' },
    { path: '/cloud/k8s/list', component: () => import('./list/CloudK8sPagesClusterList.vue') },
    { path: '/cloud/k8s/list/:slug', component: () => import('./page/ClusterPage.vue') },

    // Ordering and settings.
    { path: '/cloud/k8s/create', component: () => import('./create/ClusterCreatePage.vue') },
    { path: '/cloud/k8s/list/:slug/settings', component: () => import('./settings/ClusterSettingsPage.vue') },
    { path: '/cloud/k8s/list/:slug/settings/groups/create', component: () => import('./create/GroupCreatePage.vue') },
    {
      path: '/cloud/k8s/list/:slug/settings/groups/:groupSlug',
      component: () => import('./settings/GroupSettingsPage.vue'),
    },

    // What a cluster holds.
    { path: '/cloud/k8s/list/:slug/settings/groups', component: () => import('./groups/ClusterGroupsPage.vue') },
    { path: '/cloud/k8s/list/:slug/settings/addons', component: () => import('./addons/ClusterAddonsPage.vue') },
    { path: '/cloud/k8s/list/:slug/stats', component: () => import('./statistics/ClusterStatsPage.vue') },
    { path: '/cloud/k8s/list/:slug/balancers', component: () => import('./balancers/ClusterBalancersPage.vue') },
    { path: '/cloud/k8s/list/:slug/disks', component: () => import('./disks/ClusterDisksPage.vue') },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [{ path: '/cloud/k8s', load: async () => (await import('./cloudProduct')).clustersProduct }],
})
