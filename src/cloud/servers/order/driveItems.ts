import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'

export type DriveItem = ReturnType<typeof toDriveItem>

export const toDriveItem = ({
  id,
  display_name,
  region = '',
  network_drive,
  price_day = 0,
  price_month = 0,
}: Service) => ({
  id,
  displayName: display_name,
  regionId: region,
  storageClass: network_drive?.storage_class ?? '',
  sizeGb: network_drive?.size ?? 0,
  prices: { hour: price_day / 24, day: price_day, month: price_month },
})

export const describeDrive = ({ storageClass, sizeGb }: DriveItem) =>
  t('Сетевой {0} диск, {1} ГБ', [storageClass, sizeGb])

export const takenDriveText = ({ displayName }: DriveItem) =>
  t('Сетевой диск {0} к серверу не подключится: он занят или в другом регионе', [displayName])
