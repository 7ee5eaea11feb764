import { onScopeDispose, watch } from 'vue'
import { useOrder, type Order } from '@/billing'
import { useCustomerStore } from '@/session/customer'
import DialogHost from '@/uikit/dialogs/DialogHost.vue'
import { useDetached } from '@/uikit/dialogs/useDetached'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { useCloudSidebarStore } from '../sidebar/sidebarStore'
import CloudCommonClearFreeDaysModal from './CloudCommonClearFreeDaysModal.vue'

/** Asks a customer who has free days to give them up; true when none stand in the way. Needs no place in the template. */
export function useFreeDaysQuestion() {
  const openDetached = useDetached()
  const customerStore = useCustomerStore()
  const dialog = useDialog()
  let remove: (() => void) | undefined
  let answer: ((isCleared: boolean) => void) | undefined
  /** The customer's record may not have arrived anew. */
  let isCleared = false

  watch(
    () => dialog.isOpen,
    (isOpen) => isOpen || answer?.(isCleared),
  )
  onScopeDispose(() => {
    answer?.(false)
    remove?.()
  })

  return async (alertText: string) => {
    if (isCleared || !(customerStore.customer.getFreeDays() > 0)) return true
    dialog.open(CloudCommonClearFreeDaysModal, { alertText, onClose: () => (isCleared = true) })
    remove ??= openDetached(DialogHost, { dialog })
    return dialog.isOpen && new Promise<boolean>((resolve) => (answer = resolve))
  }
}

/**
 * `useOrder` for a cloud service: after `before`, which judges the form, comes the question about free days, then the order, then the payment
 * where money is short. Both dialogs open by themselves. A request with `ui_pinned` gets the rank of its new pin here.
 *
 *     const isMonthly = usePriceSwitch()
 *     const order = useCloudOrder({
 *       freeDaysAlert: () => t('Чтобы создать балансировщик, необходимо <b>подтвердить отмену бесплатного периода</b>'),
 *       request: () => ({ name: name.value }),
 *       price: () => (isMonthly.value ? price.month : price.day),
 *       reloadPrice: () => store.price.load(),
 *       send: (request) => store.create(request),
 *     })
 *     const form = useForm(order.place)
 *     <CloudOrderBlock :order :items @place="form.submit">{{ t('Создать') }}</CloudOrderBlock>
 */
export function useCloudOrder<Request = void, Result = unknown>(
  order: Order<Request, Result> & { /** Markup. */ freeDaysAlert: () => string },
) {
  const askForFreeDays = useFreeDaysQuestion()
  const sidebar = useCloudSidebarStore()

  async function request() {
    const wanted = (await order.request?.()) as Request
    const { ui_pinned: isPinned } = (wanted ?? {}) as { ui_pinned?: boolean }
    return isPinned ? { ...wanted, ui_pinned_after_rank: sidebar.rankForNewPin() } : wanted
  }

  return useOrder({
    ...order,
    request,
    before: async () => (!order.before || (await order.before())) && askForFreeDays(order.freeDaysAlert()),
  })
}
