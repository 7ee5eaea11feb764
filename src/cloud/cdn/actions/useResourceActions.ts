import { computed } from 'vue'
import { isManageable, useServiceActions, type ServicePage } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { resourcePath } from '../resource'
import CloudCommonCdnClearCacheModal from './CloudCommonCdnClearCacheModal.vue'
import CloudCommonCdnEditModal from './CloudCommonCdnEditModal.vue'
import CloudCommonCdnPreloadCacheModal from './CloudCommonCdnPreloadCacheModal.vue'
import CloudCommonCdnRemoveModal from './CloudCommonCdnRemoveModal.vue'

/** What a resource offers on its card and, with `page`, on its own page. What it doesn't offer now is absent. */
export function useResourceActions(resource: () => Service, dialog: Dialog, page?: ServicePage<Service>) {
  const commonActions = useServiceActions(dialog)
  const leaveAfter = page && ((removal: () => Promise<unknown>) => page.leaveAfter(removal, '/cloud/cdn'))

  return computed(() => {
    const service = resource()
    const managing = (action: RowAction) => (isManageable(service) ? action : undefined)
    return {
      ...commonActions(service),
      settings: managing({
        title: t('Настройки'),
        icon: 'settings-16-outlined',
        to: `${resourcePath(service)}/settings`,
      }),
      purge: managing({
        title: t('Очистить кэш'),
        icon: 'renew-16-outlined',
        run: () => dialog.open(CloudCommonCdnClearCacheModal, { service, staysEnabled: !!page }),
      }),
      preload: managing({
        title: t('Предзагрузка кэша'),
        icon: 'upload-16-outlined',
        run: () => dialog.open(CloudCommonCdnPreloadCacheModal, { service, staysEnabled: !!page }),
      }),
      rename: {
        title: t('Переименовать'),
        icon: 'edit-16-outlined',
        run: () => dialog.open(CloudCommonCdnEditModal, { service, onClose: page?.show }),
      },
      remove: {
        title: t('Удалить'),
        icon: 'trash-16-outlined',
        isDanger: true,
        run: () => dialog.open(CloudCommonCdnRemoveModal, { service, leaveAfter }),
      },
    }
  })
}
