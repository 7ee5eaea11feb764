/** Network drives among the cloud services, and the servers that they are attached to. */
import type { NetworkDrive, Service } from '@/service-definitions/cloud.v1'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'
import { driveLimits, driveSizes } from './driveOffer'
import { announceService, services } from './services'

export type Drive = Service & { network_drive: NetworkDrive }

export const drives = (world: World) => services(world).filter((service): service is Drive => !!service.network_drive)
export const findDrive = (world: World, id: unknown) => drives(world).find((drive) => drive.id === id)
export const drivesOf = (world: World, server: VpsInfo) =>
  drives(world).filter((drive) => drive.network_drive.mounted_resource?.service_id === server.id)

/** `present`: the size of the drive that is to grow. */
export function refuseSize(world: World, size: number, present = 0) {
  const { min_size, max_size, step_size } = driveSizes
  // Both ends of the range are allowed, so 10 and 2000 pass while 15 fails the step. A drive that
  // grows must end up strictly larger than `present`; its own size again is refused too.
  if (size < min_size || size > max_size || size % step_size || size <= present) return 'INVALID_SIZE'
  const total = drives(world).reduce((sum, drive) => sum + drive.network_drive.size, 0)
  // The total already holds the growing drive at its present size, so that is taken out first.
  // With 4900 in all, growing one from 100 to 200 gives 4900 - 100 + 200 = 5000, which still fits.
  return total - present + size > driveLimits.totalSize ? 'SIZE_LIMIT_REACHED' : undefined
}

export function refuseMount(world: World, drive: Drive, server: VpsInfo) {
  if (drive.network_drive.mounted_resource) return 'ALREADY_MOUNTED'
  if (drive.region !== server.region) return 'REGION_MISMATCH'
  if (server.archived || server.migrating || server.host_unavailable) return 'RESOURCE_UNAVAILABLE'
  // A drive counts from the start of its mounting until its unmounting has ended, because
  // `mounted_resource` is there all that time.
  return drivesOf(world, server).length >= driveLimits.mountsPerServer ? 'MOUNT_LIMIT_REACHED' : undefined
}

export function mount(world: World, drive: Drive, server: VpsInfo) {
  drive.network_drive.mounted_resource = { service_id: server.id, type: 'VPS', mount_status: 'MOUNTING' }
  // The job holds on to this very record, so it can't touch a later mount of the same drive.
  const mounted = drive.network_drive.mounted_resource
  announceService(world, drive, 'status.updated')
  startJob(world, 5_000, () => {
    // An `unmount` that came before the job has set UNMOUNTING, and that must not be turned back
    // into MOUNTED.
    if (mounted.mount_status === 'MOUNTING') mounted.mount_status = 'MOUNTED'
    announceService(world, drive, 'status.updated')
  })
}

export function unmount(world: World, drive: Drive) {
  const mounted = drive.network_drive.mounted_resource
  if (!mounted) return
  mounted.mount_status = 'UNMOUNTING'
  announceService(world, drive, 'status.updated')
  startJob(world, 5_000, () => {
    // Compared by identity: after two calls of `unmount`, the second job may find a newer mount
    // here, which has to stay.
    if (drive.network_drive.mounted_resource === mounted) delete drive.network_drive.mounted_resource
    announceService(world, drive, 'status.updated')
  })
}
