import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import CloudCommonChangeServiceProjectModal from '../projectChoice/CloudCommonChangeServiceProjectModal.vue'
import { usePinning } from '../sidebar/usePinning'

/** What every cloud service offers on its card and its page. Call the result in a computed value. */
export function useServiceActions(dialog: Dialog) {
  const { isPinning, setPinned } = usePinning()
  return (service: Service): Record<'pin' | 'move', RowAction> => {
    const pin = { type: 'CLOUD', id: service.id } as const
    return {
      pin: {
        title: service.ui_pinned ? t('Открепить') : t('Закрепить'),
        icon: service.ui_pinned ? 'pin-16-filled' : 'pin-16-outlined',
        isRunning: isPinning(pin),
        run: () => setPinned(pin, !service.ui_pinned),
      },
      move: {
        title: t('Сменить проект'),
        icon: 'projects-20-outlined',
        run: () => dialog.open(CloudCommonChangeServiceProjectModal, { source: { cloud: service } }),
      },
    }
  }
}

/** For `RowActions`: of those that are offered, `rare` go into the menu. */
export const toRowActions = (usual: (RowAction | undefined)[], rare: (RowAction | undefined)[] = []): RowAction[] => [
  ...usual.flatMap((action) => action ?? []),
  ...rare.flatMap((action) => (action ? { ...action, isRare: true } : [])),
]
