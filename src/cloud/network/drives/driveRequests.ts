/** Making a drive, and attaching it. Refusals are thrown. */
import { createOnce } from '@/cloud/console'
import { CLOUD_REGION } from '@/core/constants'
import { RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { allOf, contains, equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  CloudServiceHttpClient,
  NetworkDriveServiceHttpClient,
  type MountDriveCode,
  type NetworkDriveCreateCode,
} from '@/service-definitions/cloud.v1'
import { DRIVE_CONFIGURATION_ID } from './driveRules'

const cloud = () => createServiceClient(CloudServiceHttpClient)
const isDrive = equals('type', 'NETWORK_DRIVE')

const createRefusals = (): RefusalTable<NetworkDriveCreateCode> => ({
  SERVICE_DISABLED: t('Доступ к сервису заблокирован'),
  PROJECT_NOT_FOUND: t('Проект не найден или недоступен.'),
  NETWORK_DRIVE_LIMIT_REACHED: t('Создано максимально доступное количество сетевых дисков'),
  INVALID_SIZE: t('Некорректный размер сетевого диска'),
  SIZE_LIMIT_REACHED: t('Размер сетевого диска превышает лимит'),
})

const mountRefusals = (): RefusalTable<MountDriveCode> => ({
  INVALID_RESOURCE_TYPE: t('Неверный тип ресурса'),
  ALREADY_MOUNTED: t('Сетевой диск уже подключен к ресурсу'),
  MOUNT_LIMIT_REACHED: t('К ресурсу примонтировано максимально доступное количество сетевых дисков'),
  RESOURCE_UNAVAILABLE: t('Ресурс не доступен'),
  SERVICE_DISABLED: t('Доступ к сервису заблокирован'),
  REGION_MISMATCH: t('Сетевой диск и ресурс расположены в разных регионах'),
  RESOURCE_NOT_FOUND: t('Ресурс не найден'),
  SERVICE_NOT_FOUND: t('Сервис не найден'),
  TEMPORARILY_UNAVAILABLE: t('Подключение сетевого диска временно недоступно'),
})

export async function findDriveConfiguration() {
  const { configuration } = await cloud().getConfigurationList({}, freshReadOptions())
  return configuration?.find(({ id }) => id === DRIVE_CONFIGURATION_ID)
}

export async function countDrives() {
  return (await cloud().getList({ filter: isDrive, limit: 1 }, freshReadOptions())).total_count ?? 0
}

/** Those that a server of this region can take. */
export async function listFreeDrives(regionId: string) {
  const filter = allOf(isDrive, equals('network_drive.is_mounted', false), equals('region', regionId))
  const { service = [] } = await cloud().getList({ filter }, freshReadOptions())
  return service.filter(
    ({ id, region, status }) => id && region === regionId && (status === 'RUNNING' || status === 'CREATING'),
  )
}

/** The sender of one drive's order: see `createOnce`. */
export const singleDriveOrder = () =>
  createOnce({
    async create({ name, size }: { name: string; size: number }) {
      const { service, network_drive_error } = await cloud().create({
        configuration_id: DRIVE_CONFIGURATION_ID,
        display_name: name,
        network_drive_params: { size },
        project_id: '',
        region: CLOUD_REGION,
      })
      if (!service) throw new RefusalError(network_drive_error, createRefusals())
      return service
    },
    async findNamesakes({ name }) {
      const filter = allOf(isDrive, contains('display_name', name.trim()))
      return (await cloud().getList({ filter }, freshReadOptions())).service ?? []
    },
  })

export async function mountDrive(driveId: string, serverId: string) {
  const request = { service_id: driveId, resource_id: serverId, resource_type: 'VPS' as const }
  const { network_drive, error } = await createServiceClient(NetworkDriveServiceHttpClient).mount(request)
  if (!network_drive) throw new RefusalError(error, mountRefusals())
  return network_drive
}
