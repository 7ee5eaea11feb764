import { useServiceActions } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { ClusterInfo } from '@/service-definitions/k8s.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import CloudK8sModalsClusterInfo from './CloudK8sModalsClusterInfo.vue'
import CloudK8sModalsClusterRemove from './CloudK8sModalsClusterRemove.vue'

/** What a cluster offers on its card and its page. Call the result in a computed value. */
export function useClusterActions(dialog: Dialog) {
  const commonActionsOf = useServiceActions(dialog, 'cluster', (isPinned) =>
    isPinned ? t('Кластер успешно закреплен') : t('Кластер успешно откреплен'),
  )
  return (cluster: ClusterInfo): Record<'pin' | 'move' | 'edit' | 'remove', RowAction> => ({
    ...commonActionsOf(cluster),
    edit: {
      title: t('Переименовать'),
      icon: 'edit-16-outlined',
      run: () => dialog.open(CloudK8sModalsClusterInfo, { cluster }),
    },
    remove: {
      title: t('Удалить'),
      icon: 'trash-16-outlined',
      isDanger: true,
      run: () => dialog.open(CloudK8sModalsClusterRemove, { cluster }),
    },
  })
}
