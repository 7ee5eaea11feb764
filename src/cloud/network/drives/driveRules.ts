import { t } from '@/core/text/i18n'
import type { MountedResource, Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { roundTo } from '@/uikit/text/formatters'
import { multiplyPrice, priceIn } from '@/uikit/text/prices'
import { formatSize } from '@/uikit/text/sizes'

export const DRIVE_CONFIGURATION_ID = 'ru1_network_drive_nvme_v1'
/** How many drives a server can have. */
export const MAX_ATTACHED_DRIVES = 5
/** The query parameter of "/cloud/servers/create" that names a drive for the new server. */
export const DRIVE_QUERY_PARAMETER = 'network_drive_id'

export const formatDriveSize = (gigabytes = 0) => formatSize(gigabytes, { fromUnit: 'GB', fraction: 2 })

/** The drive as the back end will name it once it has begun to attach or detach it. */
export function withMountStatus(service: Service, mount_status: MountedResource['mount_status']): Service {
  const { network_drive: drive } = service
  if (!drive) return service
  const mounted_resource = { service_id: '', ...drive.mounted_resource, mount_status }
  return { ...service, network_drive: { ...drive, mounted_resource } }
}

export const driveSorts = () => [
  { value: 'display_name', asc: t('Название (A-z)'), desc: t('Название (z-A)') },
  { value: 'created_at', asc: t('Дата создания'), desc: t('Дата создания') },
]

export function validateDriveName(name: string) {
  const plain = name
    .toLowerCase()
    .trim()
    .replace(/[\s-]+/g, '-')
  if (!plain) return t('Поле обязательно для заполнения')
  if (!/^[a-zа-яё\d]/.test(plain))
    return t('Название cетевого диска должно начинаться с латинской или кирилической буквы или цифры')
  if (plain.length > 45) return t('Слишком длинное название сетевого диска')
  return (
    /^[a-zа-яё\d-]+$/.test(plain) ||
    t('Название сетевого диска должно содержать только латинские или кириллические символы, цифры, пробелы и знак -')
  )
}

/** The price of a drive for a day or a month, in roubles with whole kopecks. */
export function drivePrice(configuration: ServiceConfiguration, size: number, isMonthly: boolean) {
  const price = multiplyPrice(priceIn(configuration, isMonthly ? 'price_month' : 'price_day'), size)
  return price === undefined ? undefined : roundTo(price, 2)
}
