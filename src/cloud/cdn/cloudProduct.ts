import type { CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'

export const cdnProduct: CloudProduct = {
  serviceCard: { types: ['CDN'], load: () => import('./list/CloudProjectsCommonCloudCdnCard.vue') },
  createEntry: () => ({
    title: 'CDN',
    description: t('Быстрая доставка контента с серверов, ближайших к вашим посетителям'),
    icon: 'cdn-20-outlined',
    path: '/cloud/cdn/create',
    order: 50,
  }),
}
