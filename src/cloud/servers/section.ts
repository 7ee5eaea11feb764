import { defineSection } from '@/shell/sections/defineSection'

/** The form stays as it is while the address moves among these. */
const orderViews = ['marketplace/:view(.*)*', 'snapshot/:snapshotId', 'image/:imageId', ':configurationId?'].map(
  (path) => ({ path, component: { render: () => null } }),
)

export default defineSection({
  texts: () => import('./en.json'),
  routes: [
    { path: '/cloud/servers', redirect: '/cloud/servers/list' },
    { path: '/cloud/servers/list', component: () => import('./list/CloudServersListPage.vue') },
    {
      path: '/cloud/servers/create',
      component: () => import('./order/CloudServersCreate.vue'),
      children: orderViews,
      meta: { keepsScroll: true },
    },
    {
      path: '/cloud/servers/:slug',
      name: 'cloud-servers-slug',
      component: () => import('./page/CloudServersSlugPage.vue'),
    },
    { path: '/cloud/servers/:slug/settings', component: () => import('./settings/CloudServersSettingsPage.vue') },
    {
      path: '/cloud/servers/:slug/stats',
      component: () => import('./statistics/CloudServersSlugStats.vue'),
      children: [
        { path: '', component: () => import('./statistics/CloudServersSlugStatsCharts.vue') },
        // The guard leads on from here to the charts.
        {
          path: 'process-list',
          component: () => import('./statistics/processes/CloudServersSlugStatsProcessList.vue'),
        },
      ],
    },
    {
      path: '/cloud/backup',
      component: () => import('./backups/CloudBackupPage.vue'),
      children: [
        { path: '', name: 'vps-backup-index', component: () => import('./backups/copies/CloudBackupIndexTab.vue') },
        {
          path: 'snapshots/:snapshotId?',
          name: 'vps-backup-snapshots',
          component: () => import('./backups/snapshots/CloudBackupSnapshotsTab.vue'),
        },
        {
          path: 'history/:orderId?',
          name: 'vps-backup-history',
          component: () => import('./backups/history/CloudBackupHistoryTab.vue'),
        },
        {
          path: ':vpsId/:backupId',
          name: 'vps-backup-item',
          component: () => import('./backups/files/CloudBackupItemFileBrowser.vue'),
          props: true,
        },
      ],
    },
    { path: '/cloud/images', component: () => import('./images/CloudImagesIndex.vue') },
  ],
  cloudProducts: [{ path: '/cloud/servers/list', load: async () => (await import('./cloudProduct')).serversProduct }],
})
