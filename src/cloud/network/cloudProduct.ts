/** What network drives tell the cloud console beyond what all cloud services do. */
import { billedGroup, type BilledItem, type CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { NetworkDriveServiceHttpClient, type DrivePrice } from '@/service-definitions/cloud.v1'
import { formatDriveSize } from './drives/driveRules'

const billedDrive = ({ display_name, size, rate, created_at }: DrivePrice): BilledItem => ({
  name: `${display_name} ${formatDriveSize(size)}`,
  totalRate: Number(rate) || 0,
  dateOrder: created_at,
  link: '/cloud/network-drives/list',
  icon2x: '/assets/img/services/drive-icon.png',
})

export const drivesProduct: CloudProduct = {
  createEntry: () => ({
    title: t('Сетевой диск'),
    description: t('Дополнительное место для серверов'),
    icon: 'folderLinked-20-outlined',
    path: '/cloud/network-drives/create',
    order: 80,
  }),
  async loadBilledGroups(options) {
    const { network_drive = [] } = await createServiceClient(NetworkDriveServiceHttpClient).getPrice({}, options)
    return [billedGroup(t('Сетевые диски'), network_drive.map(billedDrive))]
  },
}
