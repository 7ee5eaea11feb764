import { defineSection } from '@/shell/sections/defineSection'

export default defineSection({
  routes: [
    { path: '/cloud/network', component: () => import('./page/CloudNetworkPage.vue') },
    { path: '/cloud/network-drives', redirect: '/cloud/network-drives/list' },
    { path: '/cloud/network-drives/list', component: () => import('./drives/CloudNetworkDrivesList.vue') },
    { path: '/cloud/network-drives/create', component: () => import('./drives/CloudNetworkDrivesCreate.vue') },
  ],
  texts: () => import('./en.json'),
  cloudProducts: [
    // A server's page sells drives too.
    { path: '/cloud/servers/list', load: async () => (await import('./cloudProduct')).drivesProduct },
  ],
})
