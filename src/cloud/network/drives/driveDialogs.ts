import CloudNetworkDriveMountModal from './CloudNetworkDriveMountModal.vue'
import CloudNetworkDriveRemoveModal from './CloudNetworkDriveRemoveModal.vue'
import CloudNetworkDriveRenameModal from './CloudNetworkDriveRenameModal.vue'
import CloudNetworkDriveResizeModal from './CloudNetworkDriveResizeModal.vue'
import CloudNetworkDriveUnmountModal from './CloudNetworkDriveUnmountModal.vue'

/** Each takes the drive as `service` and announces its change on the bus. */
export const driveDialogs = {
  mount: CloudNetworkDriveMountModal,
  unmount: CloudNetworkDriveUnmountModal,
  changeSize: CloudNetworkDriveResizeModal,
  rename: CloudNetworkDriveRenameModal,
  remove: CloudNetworkDriveRemoveModal,
}
export type DriveOperation = keyof typeof driveDialogs
