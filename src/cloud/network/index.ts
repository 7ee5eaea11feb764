import { defineAsyncComponent } from 'vue'
import { withTexts } from '@/shell/sections/defineSection'

export * from './addresses'
export { findFreeDrive, listDrivesOf, listFreeDrives } from './drives/driveRequests'
export { DRIVE_QUERY_PARAMETER, MAX_ATTACHED_DRIVES } from './drives/driveRules'
export { useVpsNetworkStore } from './vpsNetworkStore'

const texts = () => import('./en.json')

/** Content of a dialog: orders a drive, and attaches it to the server `mountId` where one is given. */
export const CloudCommonNetworkDriveCreateModal = defineAsyncComponent(
  withTexts(() => import('./drives/CloudCommonNetworkDriveCreateModal.vue'), texts),
)

// Parts of a server's page.
export const CloudServersSlugNetworkDrives = defineAsyncComponent(
  withTexts(() => import('./drives/CloudServersSlugNetworkDrives.vue'), texts),
)
export const AddAddressMenu = defineAsyncComponent(withTexts(() => import('./adding/AddAddressMenu.vue'), texts))
