import { defineAsyncComponent } from 'vue'
import { t } from '@/core/text/i18n'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { sourceKinds, type Movable, type SourceKey } from '../projectChoice/sources'
import { usePinning } from '../sidebar/usePinning'

const CloudCommonChangeServiceProjectModal = defineAsyncComponent(
  () => import('../projectChoice/CloudCommonChangeServiceProjectModal.vue'),
)

/** What a record of any product offers on its card and its page. Call the result in a computed value. */
export function useServiceActions(
  dialog: Dialog,
  source: SourceKey = 'cloud',
  /** Where the toast differs from the sidebar's. */
  pinText?: (isPinned: boolean) => string,
) {
  const { isPinning, setPinned } = usePinning()
  return (service: Movable & { ui_pinned?: boolean }): Record<'pin' | 'move', RowAction> => {
    const pin = { type: sourceKinds[source], id: service.id }
    return {
      pin: {
        title: service.ui_pinned ? t('Открепить') : t('Закрепить'),
        icon: service.ui_pinned ? 'pin-16-filled' : 'pin-16-outlined',
        isRunning: isPinning(pin),
        run: () => setPinned(pin, !service.ui_pinned, pinText?.(!service.ui_pinned)),
      },
      move: {
        title: t('Сменить проект'),
        icon: 'projects-20-outlined',
        run: () => dialog.open(CloudCommonChangeServiceProjectModal, { source: { [source]: service } }),
      },
    }
  }
}

/** For `RowActions`: of those that are offered, `rare` go into the menu. */
export const toRowActions = (usual: (RowAction | undefined)[], rare: (RowAction | undefined)[] = []): RowAction[] => [
  ...usual.flatMap((action) => action ?? []),
  ...rare.flatMap((action) => (action ? { ...action, isRare: true } : [])),
]
