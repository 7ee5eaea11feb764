import { NetworkDriveServiceHttpClient } from '@/service-definitions/cloud.v1'
import { canAfford, isBlocked } from '../cloud/account'
import { driveLimits, drivePrices } from '../cloud/driveOffer'
import { drives, drivesOf, findDrive, mount, refuseMount, refuseSize, unmount } from '../cloud/drives'
import { findServer } from '../cloud/servers'
import { announceService } from '../cloud/services'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'

export default implement(NetworkDriveServiceHttpClient, {
  getLimits: () => ({
    limits: {
      count: driveLimits.count,
      mounts_per_resource: driveLimits.mountsPerServer,
      total_size: [{ storage_class: 'NVME', size: driveLimits.totalSize }],
    },
  }),
  getPrice: (_, world) => ({
    network_drive: drives(world).map(({ display_name, created_at, price_day = 0, network_drive }) => ({
      display_name,
      created_at,
      size: network_drive.size,
      rate: price_day,
    })),
  }),
  getMounts({ resource_id }, world) {
    const server = findServer(world, resource_id)
    if (!server) return refuse('RESOURCE_NOT_FOUND')
    return { network_drive_list: drivesOf(world, server).map((drive) => drive.network_drive) }
  },
  resize({ service_id, size }, world) {
    const drive = findDrive(world, service_id)
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (!drive) return refuse('SERVICE_NOT_FOUND')
    if (drive.status === 'RECONFIGURING') return refuse('ALREADY_RESIZING')
    const code = refuseSize(world, size, drive.network_drive.size)
    if (code) return refuse(code)
    if (!canAfford(world, drivePrices(size).price_day)) return refuse('INSUFFICIENT_FUNDS')
    Object.assign(drive, { status: 'RECONFIGURING' }, drivePrices(size))
    drive.network_drive.size = size
    announceService(world, drive, 'updated')
    startJob(world, 6_000, () => {
      drive.status = 'RUNNING'
      announceService(world, drive, 'status.updated')
    })
    return { network_drive: drive.network_drive }
  },
  mount({ service_id, resource_id }, world) {
    const drive = findDrive(world, service_id)
    const server = findServer(world, resource_id)
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (!drive) return refuse('SERVICE_NOT_FOUND')
    if (!server) return refuse('RESOURCE_NOT_FOUND')
    const code = refuseMount(world, drive, server)
    if (code) return refuse(code)
    mount(world, drive, server)
    return { network_drive: drive.network_drive }
  },
  unmount({ service_id }, world) {
    const drive = findDrive(world, service_id)
    if (isBlocked(world)) return refuse('SERVICE_DISABLED')
    if (!drive) return refuse('SERVICE_NOT_FOUND')
    if (!drive.network_drive.mounted_resource) return refuse('MOUNT_NOT_FOUND')
    unmount(world, drive)
    return { network_drive: drive.network_drive }
  },
  setMounts({ resource_id, service_id }, world) {
    const server = findServer(world, resource_id)
    if (!server) return refuse('RESOURCE_NOT_FOUND')
    const wanted = drives(world).filter(({ id }) => service_id.includes(id))
    if (wanted.length < service_id.length) return refuse('SERVICE_NOT_FOUND')
    const present = drivesOf(world, server)
    const added = wanted.filter((drive) => !present.includes(drive))
    const code = added.map((drive) => refuseMount(world, drive, server)).find(Boolean)
    if (code) return refuse(code)
    for (const drive of present) if (!wanted.includes(drive)) unmount(world, drive)
    for (const drive of added) mount(world, drive, server)
    return {}
  },
})
