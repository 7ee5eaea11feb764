import { computed } from 'vue'
import { isManageable, useServiceActions, type ServicePage } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { storagePath } from '../storageModel'
import CloudCommonS3EditModal from './CloudCommonS3EditModal.vue'
import CloudCommonS3RemoveModal from './CloudCommonS3RemoveModal.vue'

/** What a storage offers on its card and, with `page`, on its own pages. What it doesn't offer now is absent. */
export function useStorageActions(storage: () => Service, dialog: Dialog, page?: ServicePage<Service>) {
  const commonActions = useServiceActions(dialog)
  const leaveAfter = page && ((removal: () => Promise<unknown>) => page.leaveAfter(removal, '/cloud'))

  return computed(() => {
    const service = storage()
    const managing = (action: RowAction) => (isManageable(service) ? action : undefined)
    return {
      ...commonActions(service),
      files: managing({
        title: t('Управление файлами'),
        icon: 'folder-16-outlined',
        to: `${storagePath(service)}/files`,
      }),
      settings: managing({
        title: t('Настройки'),
        icon: 'settings-16-outlined',
        to: `${storagePath(service)}/settings`,
      }),
      rename: managing({
        title: t('Переименовать'),
        icon: 'edit-16-outlined',
        run: () => dialog.open(CloudCommonS3EditModal, { service, onClose: page?.show }),
      }),
      remove: {
        title: t('Удалить'),
        icon: 'trash-16-outlined',
        isDanger: true,
        run: () => dialog.open(CloudCommonS3RemoveModal, { service, leaveAfter }),
      },
    }
  })
}
