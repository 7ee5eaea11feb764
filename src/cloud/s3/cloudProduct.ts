import { billedGroup, type BilledItem, type CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { S3ServiceHttpClient } from '@/service-definitions/cloudS3.v1'
import { formatSize } from '@/uikit/text/sizes'
import { storagePath } from './storageModel'

export const storageProduct: CloudProduct = {
  serviceCard: { types: ['S_3'], load: () => import('./list/CloudProjectsCommonCloudS3Card.vue') },
  createEntry: () => ({
    title: t('Объектное хранилище'),
    description: t('S3-совместимое хранилище для файлов, медиа и резервных копий'),
    icon: 's3-20-outlined',
    path: '/cloud/s3/create',
    order: 40,
  }),
  async loadBilledGroups(options, services) {
    const { bucket = [] } = await createServiceClient(S3ServiceHttpClient).getPrice({}, options)
    const storages = (await services).filter(({ type }) => type === 'S_3')
    const items = bucket.map(({ name, display_name = name, storage_rate, storage_size }): BilledItem => {
      const storage = storages.find(({ slug }) => slug === name)
      return {
        name: `${display_name} ${formatSize(storage_size, { fromUnit: 'MB', fraction: 2 })}`,
        totalRate: Number(storage_rate) || 0,
        dateOrder: storage?.created_at,
        link: storage ? storagePath(storage) : '',
        icon2x: '/assets/img/cloud/s3/s3-logo.png',
        avatarType: 'S3',
        avatarId: storage?.id,
      }
    })
    return [billedGroup(t('Объектные хранилища S3'), items)]
  },
}
