import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { databaseManageIsAvailable, databasePath, databaseSettingsIsAvailable } from '../model/service'

/** The ways to a service's sub-pages; absent while it doesn't admit to them. */
export const pageLinksOf = (service: Service): Partial<Record<'manage' | 'settings', RowAction>> => ({
  ...(databaseManageIsAvailable(service) && {
    manage: { title: t('Управление БД'), icon: 'cloudDatabase-16-outlined', to: `${databasePath(service)}/manage` },
  }),
  ...(databaseSettingsIsAvailable(service) && {
    settings: { title: t('Настройки'), icon: 'settings-16-outlined', to: `${databasePath(service)}/settings` },
  }),
})
