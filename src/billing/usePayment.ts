import { onScopeDispose } from 'vue'
import { loadTexts, t } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { onCustomerLeft } from '@/session/topicStore'
import { usePresence } from '@/uikit/actions/usePresence'
import { useDetached } from '@/uikit/dialogs/useDetached'
import { showNotification } from '@/uikit/feedback/notifications'
import { sleep } from '@/uikit/utilities'
import { noteForReload, takeNoted } from './droppedPage'
import type { FastPayBehavior } from './fastPay/behavior'
import PaymentDialog from './PaymentDialog.vue'
import { texts } from './texts'

/** A new balance is worth waiting for, but an order that has been paid for goes out even if it never arrives. */
const longestReload = 5_000

/** With the page the dialog has gone, and so has what was to be ordered after the payment. */
async function tellOfDroppedPayment() {
  const purpose = takeNoted<'order' | 'balance'>('payment')
  if (!purpose) return
  await loadTexts(texts)
  const message =
    purpose === 'order'
      ? t('Заказ не отправлен. Если Вы уже оплатили, повторите его, когда деньги будут на балансе')
      : t('Если Вы уже оплатили, дождитесь денег на балансе, прежде чем платить ещё раз')
  showNotification({ type: 'warning', message, isAboutMoney: true })
}

/**
 * The payment dialog alone, for money that no order waits for; orders go through `useOrder`.
 *
 *     const payment = usePayment()
 *     if (await payment.open({ multiAccount: { token, isVps } })) await store.load()
 *
 * The dialog needs no place in the template: it stands above the page and whatever is open there. `open` ends with true
 * once the customer has paid and his record is fresh; with false when he has closed the dialog, when the page has gone,
 * and when a newer `open` has taken its place.
 */
export function usePayment() {
  void tellOfDroppedPayment()
  const openDetached = useDetached()
  let closeShown: ((isPaid: boolean) => void) | undefined
  const giveUp = () => closeShown?.(false)
  const presence = usePresence(giveUp)
  onScopeDispose(onCustomerLeft(giveUp))

  /** `isRefilling`: the money is for the balance itself, and no order waits for it. */
  function open(behavior: FastPayBehavior, isRefilling = false) {
    giveUp()
    if (!presence.isHere()) return Promise.resolve(false)
    noteForReload('payment', 'service' in behavior ? 'order' : 'balance')
    return new Promise<boolean>((resolve) => {
      function close(isPaid: boolean) {
        noteForReload('payment', undefined)
        remove()
        resolve(isPaid)
      }
      closeShown = close

      let isPaid = false
      async function onPaid() {
        if (isPaid) return
        isPaid = true
        await Promise.race([useCustomerStore().reloadCustomer(true), sleep(longestReload)])
        close(true)
      }
      const onClosed = () => isPaid || close(false)
      const remove = openDetached(PaymentDialog, { behavior, isRefilling, onPaid, onClosed })
    })
  }

  return { open }
}
