/** What is particular to drives; they are renamed and removed as any cloud service. Refusals are thrown. */
import { singleServiceOrder } from '@/cloud/console'
import { useGlobalEvents } from '@/core/async/buses'
import { attempt } from '@/core/changes/outcome'
import { accept, ifNotFound, RefusalError, type RefusalTable } from '@/core/errors/refusals'
import { allOf, equals } from '@/core/listLanguage'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  CloudServiceHttpClient,
  NetworkDriveServiceHttpClient,
  type MountDriveCode,
  type NetworkDrive,
  type NetworkDriveCreateCode,
  type ResizeDriveCode,
  type Service,
  type UnmountDriveCode,
} from '@/service-definitions/cloud.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { showNotification } from '@/uikit/feedback/notifications'
import { DRIVE_CONFIGURATION_ID } from './driveRules'

const cloud = () => createServiceClient(CloudServiceHttpClient)
const drives = () => createServiceClient(NetworkDriveServiceHttpClient)
export const isDrive = equals('type', 'NETWORK_DRIVE')

const createRefusals = (): RefusalTable<NetworkDriveCreateCode> => ({
  SERVICE_DISABLED: t('Доступ к сервису заблокирован'),
  PROJECT_NOT_FOUND: t('Проект не найден или недоступен.'),
  NETWORK_DRIVE_LIMIT_REACHED: t('Создано максимально доступное количество сетевых дисков'),
  INVALID_SIZE: t('Некорректный размер сетевого диска'),
  SIZE_LIMIT_REACHED: t('Размер сетевого диска превышает лимит'),
})

const mountRefusals = (): RefusalTable<MountDriveCode | '_'> => ({
  _: t('Произошла внутренняя ошибка'),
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

const unmountRefusals = (): RefusalTable<UnmountDriveCode> => ({
  SERVICE_DISABLED: t('Доступ к сервису заблокирован'),
  MOUNT_NOT_FOUND: t('Диск не подключен к ресурсу'),
  SERVICE_NOT_FOUND: t('Сервис не найден'),
  TEMPORARILY_UNAVAILABLE: t('Отключение от ресурса временно недоступно'),
})

const resizeRefusals = (): RefusalTable<ResizeDriveCode> => ({
  ALREADY_RESIZING: t('Изменение размера сетевого диска уже запущено'),
  INSUFFICIENT_FUNDS: t('Недостаточно средств на счете'),
  TEMPORARILY_UNAVAILABLE: t('Изменение размера сетевого диска временно недоступно'),
  SERVICE_DISABLED: t('Доступ к сервису заблокирован'),
  INVALID_SIZE: t('Некорректный размер сетевого диска'),
  SIZE_LIMIT_REACHED: t('Размер сетевого диска превышает лимит'),
  SERVICE_NOT_FOUND: t('Сервис не найден'),
})

/** Its sizes are reckoned with, and may come as text. */
export async function findDriveConfiguration(configurationId = DRIVE_CONFIGURATION_ID, options = freshReadOptions()) {
  const { configuration } = await cloud().getConfigurationList({}, options)
  const found = configuration?.find(({ id }) => id === configurationId)
  if (!found?.network_drive) return found
  const { min_size, max_size, step_size, ...others } = found.network_drive
  const sizes = { min_size: Number(min_size), max_size: Number(max_size), step_size: Number(step_size) }
  return { ...found, network_drive: { ...others, ...sizes } }
}

const isUsable = ({ id, status }: Service) => Boolean(id) && (status === 'RUNNING' || status === 'CREATING')

/** Those that a server of this region can take. */
export async function listFreeDrives(regionId: string, options: RequestOptions) {
  const filter = allOf(isDrive, equals('network_drive.is_mounted', false), equals('region', regionId))
  const { service = [] } = await cloud().getList({ filter }, options)
  return service.filter((drive) => drive.region === regionId && isUsable(drive))
}

export const isAttachedTo = (serverId: string) =>
  allOf(equals('network_drive.mounted_resource.id', serverId), equals('network_drive.mounted_resource.type', 'vps'))

export const listDrivesOf = async (serverId: string, options?: RequestOptions) =>
  (await cloud().getList({ filter: isAttachedTo(serverId) }, options)).service ?? []

/** Undefined when no server can take it. */
export async function findFreeDrive(service_id: string) {
  const { service } = await cloud().get({ service_id }, freshReadOptions())
  return service?.network_drive && !service.network_drive.mounted_resource?.service_id && isUsable(service)
    ? service
    : undefined
}

export const singleDriveOrder = () =>
  singleServiceOrder(['NETWORK_DRIVE'], (reply) => new RefusalError(reply.network_drive_error, createRefusals()))

type DriveReply = { network_drive?: NetworkDrive; error?: { code?: string } }

const readDrive = async (service_id: string) =>
  (await cloud().get({ service_id }, freshReadOptions())).service?.network_drive

/** Announced whatever the outcome: a refusal hints at an old record, and a failure may be only a lost reply. */
const change = (id: string, request: Promise<DriveReply>, refusals: RefusalTable<string>) =>
  accept(request, 'network_drive', refusals).finally(() => useGlobalEvents().emit('cloud.service.update', { id }))

export async function mountDrive(service_id: string, resource_id: string) {
  async function request(): Promise<DriveReply> {
    const reply = await drives().mount({ service_id, resource_id, resource_type: 'VPS' })
    if (reply?.error?.code !== 'ALREADY_MOUNTED') return reply
    // By an earlier press whose reply was lost: then it is where it was wanted.
    const drive = await readDrive(service_id)
    return drive?.mounted_resource?.service_id === resource_id ? { network_drive: drive } : reply
  }
  await change(service_id, request(), mountRefusals())
  showNotification({ type: 'success', message: t('Сетевой диск подключен к VPS') })
}

/** The request names no server: a drive that has moved on meanwhile would be torn from another one. */
export async function unmountDrive(service_id: string, serverId: string | undefined) {
  async function request(): Promise<DriveReply> {
    const drive = await readDrive(service_id).catch(ifNotFound<NetworkDrive>())
    if (drive && !drive.mounted_resource) return { network_drive: drive } // by an earlier press whose reply was lost
    const hasMoved = drive && drive.mounted_resource?.service_id !== serverId
    return hasMoved ? { error: { code: 'MOUNT_NOT_FOUND' } } : drives().unmount({ service_id })
  }
  await change(service_id, request(), unmountRefusals())
  showNotification({ type: 'success', message: t('Сетевой диск отключен от VPS') })
}

export async function resizeDrive(service_id: string, size: number) {
  const resize = () => change(service_id, drives().resize({ service_id, size }), resizeRefusals())
  await attempt(resize, {
    async done() {
      const drive = await readDrive(service_id)
      return Number(drive?.size) === size && drive
    },
  })
}
