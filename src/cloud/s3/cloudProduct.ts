import type { CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'

export const storageProduct: CloudProduct = {
  serviceCard: { types: ['S_3'], load: () => import('./list/CloudProjectsCommonCloudS3Card.vue') },
  createEntry: () => ({
    title: t('Объектное хранилище'),
    description: t('S3-совместимое хранилище для файлов, медиа и резервных копий'),
    icon: 's3-20-outlined',
    path: '/cloud/s3/create',
    order: 40,
  }),
}
