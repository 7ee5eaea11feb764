import { shallowReactive } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { sleep } from '@/uikit/utilities'
import type { FastPayBehavior } from './fastPay/behavior'

/** A new balance is worth waiting for, but an order that has been paid for goes out even if it never arrives. */
const longestReload = 5_000

/**
 * For an action that is refused because money is short: the way to the payment dialog and back.
 *
 *   const payment = usePayment()
 *   async function order() {
 *     const { error } = await service.create(form)
 *     if (error?.code === 'INSUFFICIENT_FUNDS' && (await payment.open({ service: { cost } }))) return order()
 *   }
 *   <PaymentDialog :payment="payment" />
 *
 * `open` ends with true once the customer has paid and his record is fresh, and with false when he has closed the dialog.
 * The dialog covers the page until then, so nobody sends the refused action by hand meanwhile. A dialog that reports
 * "need-payment" leaves all this to its host, which closes it, calls `open`, and opens it again.
 */
export function usePayment() {
  const state = shallowReactive<{ behavior?: FastPayBehavior; isRefilling?: boolean }>({})
  let end: ((isPaid: boolean) => void) | undefined
  let isFinishing = false

  function close(isPaid: boolean) {
    state.behavior = undefined
    isFinishing = false
    end?.(isPaid)
    end = undefined
  }

  /** `isRefilling`: the money is for the balance itself, and no order waits for it. */
  function open(behavior: FastPayBehavior, isRefilling = false) {
    close(false)
    Object.assign(state, { behavior, isRefilling })
    return new Promise<boolean>((resolve) => (end = resolve))
  }

  /** The dialog says that it is over, perhaps twice. */
  async function finish() {
    if (isFinishing || !state.behavior) return
    isFinishing = true
    await Promise.race([useCustomerStore().reloadCustomer(true), sleep(longestReload)])
    close(true)
  }

  return { state, open, finish, dismiss: () => isFinishing || close(false) }
}
export type Payment = ReturnType<typeof usePayment>
