import { onScopeDispose } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { leaveNote } from '@/session/pageNotes'
import { onCustomerLeft } from '@/session/topicStore'
import { usePresence } from '@/uikit/actions/usePresence'
import { useDetached } from '@/uikit/dialogs/useDetached'
import { sleep } from '@/uikit/utilities'
import type { FastPayBehavior } from './fastPay/behavior'
import PaymentDialog from './PaymentDialog.vue'

/** A new balance is worth waiting for, but an order that has been paid for goes out even if it never arrives. */
const longestReload = 5_000
/** In s. Whoever has paid sees the money on his balance by then. */
const longestPayment = 3_600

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
  const openDetached = useDetached()
  let closeShown: ((isPaid: boolean) => void) | undefined
  const giveUp = () => closeShown?.(false)
  const presence = usePresence(giveUp)
  /** A session that ends under the dialog: the customer is told when he has signed in again. */
  let hasLeft = false
  onScopeDispose(
    onCustomerLeft(() => {
      hasLeft = true
      giveUp()
    }),
  )

  /** `isRefilling`: the money is for the balance itself, and no order waits for it. */
  function open(behavior: FastPayBehavior, isRefilling = false) {
    giveUp()
    if (!presence.isHere()) return Promise.resolve(false)
    hasLeft = false
    let isOpen = true
    // The layout tells of it.
    const purpose = 'service' in behavior && !isRefilling ? 'order' : 'balance'
    const forget = leaveNote('payment', purpose, () => isOpen, longestPayment)
    return new Promise<boolean>((resolve) => {
      function close(isPaid: boolean) {
        isOpen = false
        if (!hasLeft) forget()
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
