import { computed } from 'vue'
import { balancerListPath, useServiceActions, type ServicePage } from '@/cloud/console'
import { attempt } from '@/core/changes/outcome'
import { t } from '@/core/text/i18n'
import type { Balancer } from '@/service-definitions/lb.v1'
import type { Dialog } from '@/uikit/dialogs/useDialog'
import type { RowAction } from '@/uikit/lists/RowActions.vue'
import { actionFailedText, isManaged } from '../model/balancer'
import CloudLbModalsDelete from './CloudLbModalsDelete.vue'

/** What a balancer offers on its card and, with `page`, on its own page. */
export function useBalancerActions(
  source: () => Balancer,
  dialog: Dialog,
  page?: Pick<ServicePage<Balancer>, 'leaveAfter'>,
) {
  const commonActions = useServiceActions(dialog, 'balancer')
  const leaveAfter = page && ((removal: () => Promise<unknown>) => page.leaveAfter(removal, balancerListPath))

  return computed((): Record<'pin' | 'move' | 'remove', RowAction> => {
    const balancer = source()
    const { pin, move } = commonActions(balancer)
    return {
      pin: { ...pin, run: () => attempt(async () => pin.run?.(), { failure: actionFailedText() }) },
      move,
      remove: {
        title: t('Удалить'),
        icon: 'trash-16-outlined',
        isDanger: true,
        isDisabled: isManaged(balancer) || balancer.status === 'DELETING',
        hint: isManaged(balancer) ? t('Доступно через Kubectl') : undefined,
        run: () => dialog.open(CloudLbModalsDelete, { balancer, leaveAfter }),
      },
    }
  })
}
