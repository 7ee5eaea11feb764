import { onScopeDispose, watch } from 'vue'
import { neededFor, useOrder, usePayment, type Order } from '@/billing'
import { ifSoon, slowLine } from '@/core/async/ifSoon'
import { useCustomerStore } from '@/session/customer'
import { usePresence } from '@/uikit/actions/usePresence'
import DialogHost from '@/uikit/dialogs/DialogHost.vue'
import { useDetached } from '@/uikit/dialogs/useDetached'
import { useDialog } from '@/uikit/dialogs/useDialog'
import type { Cost, Price } from '@/uikit/text/prices'
import { useCloudSidebarStore } from '../sidebar/sidebarStore'
import CloudCommonClearFreeDaysModal from './CloudCommonClearFreeDaysModal.vue'

/**
 * Asks a customer who has free days to give them up for an order that costs `price`; gives nothing when none stand in the
 * way. They don't come back, so it is asked last. Needs no place in the template.
 */
export function useFreeDaysQuestion() {
  const openDetached = useDetached()
  const customerStore = useCustomerStore()
  const payment = usePayment()
  const presence = usePresence()
  const dialog = useDialog()
  let remove: (() => void) | undefined
  let answer: ((isCleared: boolean) => void) | undefined
  /** The days were given up here. The customer's record may still name them. */
  let isCleared = false

  watch(
    () => dialog.isOpen,
    (isOpen) => isOpen || answer?.(isCleared),
  )
  onScopeDispose(() => {
    answer?.(false)
    remove?.()
  })

  /** An order that is sure to be refused for its money is paid for first. */
  async function hasMoney(price?: Price | Cost) {
    const service = neededFor(price)
    if (!service.neededBalance) return true
    await ifSoon(customerStore.loadBalance({ force: true }), slowLine)
    const { effectiveBalance = Infinity } = customerStore.balance
    // A price without its period may be a month's, and a day's is enough.
    const least = typeof price === 'object' ? (price.now ?? 0) + (price.day ?? 0) : 0
    return (effectiveBalance > 0 && effectiveBalance >= least) || payment.open({ service })
  }

  async function ask(alertText: string, price?: Price | Cost) {
    if (!(await hasMoney(price)) || !presence.isHere()) return false
    // The order of an account that staff has blocked will be refused: don't ask for its free days.
    if (customerStore.customer.isBlockedManually()) return true
    dialog.open(CloudCommonClearFreeDaysModal, { alertText, onClose: () => (isCleared = true) })
    remove ??= openDetached(DialogHost, { dialog })
    return dialog.isOpen && new Promise<boolean>((resolve) => (answer = resolve))
  }

  return (alertText: string, price?: Price | Cost) =>
    isCleared || !(customerStore.customer.getFreeDays() > 0) ? undefined : ask(alertText, price)
}

/**
 * `useOrder` for a cloud service: after `before`, which judges the form, comes the question about free days, then the
 * order, then the payment where money is short. Both dialogs open by themselves. A request with `ui_pinned` gets the rank
 * of its new pin here.
 *
 *     const isMonthly = usePriceSwitch()
 *     const order = useCloudOrder({
 *       freeDaysAlert: () => t('Чтобы создать балансировщик, необходимо <b>подтвердить отмену бесплатного периода</b>'),
 *       request: () => ({ name: name.value }),
 *       price: () => (isMonthly.value ? price.month : price.day),
 *       reloadPrice: () => store.price.ensureFresh(),
 *       send: (request) => store.create(request),
 *     })
 *     const form = useForm(order.place)
 *     <CloudOrderBlock :order :items @place="form.submit">{{ t('Создать') }}</CloudOrderBlock>
 */
export function useCloudOrder<Request = void, Result = unknown>(
  order: Order<Request, Result> & {
    /** Markup. */
    freeDaysAlert: () => string
    /** What the balance must hold, where that isn't the price. */
    needed?: () => Cost
  },
) {
  const askForFreeDays = useFreeDaysQuestion()
  const sidebar = useCloudSidebarStore()

  async function request() {
    const wanted = (await order.request?.()) as Request
    const { ui_pinned: isPinned } = (wanted ?? {}) as { ui_pinned?: boolean }
    return isPinned ? { ...wanted, ui_pinned_after_rank: sidebar.rankForNewPin() } : wanted
  }

  const { needed = order.price } = order
  return useOrder({
    toPay: () => neededFor(needed()),
    ...order,
    request,
    giveUp: () => askForFreeDays(order.freeDaysAlert(), needed()),
  })
}
