/** What the cloud console knows of databases beyond their being cloud services. */
import { CLOUD_DATABASE_TYPES, type CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'

export const databasesProduct: CloudProduct = {
  serviceCard: { types: CLOUD_DATABASE_TYPES, load: () => import('./list/CloudProjectsCommonDatabaseCard.vue') },
  createEntry: () => ({
    title: t('База данных'),
    description: t('MySQL или PostgreSQL без забот о сервере'),
    icon: 'cloudDatabase-20-outlined',
    path: '/cloud/databases/create',
    order: 20,
  }),
}
