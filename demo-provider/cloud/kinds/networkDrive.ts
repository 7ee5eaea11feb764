/*
 * Defines network drives as a kind of cloud service, with the fields a list can filter by, the
 * starting drives and the check of an order. Seeded and ordered drives both get their id, prices
 * and size from one helper, so they have the same shape. Whether a drive is mounted is read from
 * its record and not stored separately.
 */
import type { MountedResource, Service } from '@/service-definitions/cloud.v1'
import { driveConfiguration, driveLimits, drivePrices } from '../driveOffer'
import { drives, refuseSize } from '../drives'
import { ownFields } from '../listLanguage'
import { servers } from '../servers'
import { newService, type ServiceKind } from '../serviceKind'

/**
 * One id serves both the service and its network_drive, so either record leads to the other.
 */
function drivePart(size: number, mounted_resource?: MountedResource): Partial<Service> {
  const id = crypto.randomUUID()
  return { id, ...drivePrices(size), network_drive: { id, size, storage_class: 'NVME', mounted_resource } }
}
const mountOf = (service: Service) => service.network_drive?.mounted_resource

const networkDrive: ServiceKind = {
  key: 'network_drive',
  configurations: [driveConfiguration],
  fields: {
    ...ownFields('network_drive.size'),
    'network_drive.is_mounted': (service) => !!mountOf(service),
    'network_drive.mounted_resource.id': (service) => mountOf(service)?.service_id,
    'network_drive.mounted_resource.type': (service) => mountOf(service)?.type?.toLowerCase(),
  },
  seed(world) {
    // Needs a server at the given index; the seeds below use the first two.
    const on = (index: number, mount_status: MountedResource['mount_status']): MountedResource => ({
      service_id: servers(world)[index].id,
      type: 'VPS',
      mount_status,
    })
    return [
      newService('uploads', driveConfiguration, 100, drivePart(100, on(0, 'MOUNTED'))),
      newService('logs', driveConfiguration, 1, drivePart(20, on(1, 'MOUNTING'))),
      newService('spare', driveConfiguration, 30, drivePart(50)),
      newService('riga-media', driveConfiguration, 45, { ...drivePart(200), region: 'lv1' }),
      newService('Quarterly reports archive', driveConfiguration, 60, { ...drivePart(30), status: 'STOPPED' }),
    ]
  },
  create({ network_drive_params }, _, world) {
    const size = network_drive_params?.size ?? 0
    if (drives(world).length >= driveLimits.count) return 'NETWORK_DRIVE_LIMIT_REACHED'
    // The count is checked before the size. A missing size arrives here as 0, and the drive is
    // built only when refuseSize gives nothing.
    return refuseSize(world, size) ?? drivePart(size)
  },
}

export default networkDrive
