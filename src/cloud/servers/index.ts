import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

export { default as ServerAvatar } from './ServerAvatar.vue'
export { default as RepeatWarning } from './actions/RepeatWarning.vue'
export { useServerActionStore } from './actions/serverActionStore'
export { useCloudBackupStore } from './backups/backupStore'
export { useVpsImageStore } from './images/imageStore'
export { default as CloudCommonSoftwareGroup } from './marketplace/CloudCommonSoftwareGroup.vue'
export type { SoftwareEntry } from './marketplace/software'
export { serverPath } from './serverPath'
export { serverEvents } from './useServerPage'
export { useLiveVpsList, useVpsListStore } from './vpsListStore'
export { useVpsStore } from './vpsStore'

export const CloudCommonSshKeySelect = defineAsyncComponent(
  withTexts(
    () => import('./access/CloudCommonSshKeySelect.vue'),
    () => import('./en.json'),
  ),
)
