/*
 * Declares the addresses for ordering a server, for backups and for images, with the texts they
 * share. Pages and texts are imported on demand. The children of the order page draw nothing and
 * only let the address vary, while the children of the backup page are its tabs and are named.
 */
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
          // `snapshots/5` and `history/5` fit this pattern of two free segments too, but the
          // router ranks fixed segments above parameters, so they still reach their own tabs.
          // `props` hands both parameters to the component.
          component: () => import('./backups/files/CloudBackupItemFileBrowser.vue'),
          props: true,
        },
      ],
    },
    { path: '/cloud/images', component: () => import('./images/CloudImagesIndex.vue') },
  ],
})
