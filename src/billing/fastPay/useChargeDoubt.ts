import { useEventListener } from '@vueuse/core'
import { computed, watch } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import type { PaymentReference } from '../paymentStore'
import type { FastPayAccount } from './behavior'

interface OpenCharge {
  /**
   * The old balance and half of the payment: with so much on it the money has arrived, even if services were charged meanwhile.
   * Undefined when the old balance is unknown.
   */
  expected: number | undefined
  /** The balance has been read since, and the money was not there. */
  isChecked: boolean
  /** Known once the bank has answered. */
  paymentId?: number
}
type OpenCharges = Partial<Record<string, OpenCharge>>

/** In s. */
const longestDoubt = 3_600
/** Stands for "the money has arrived": every balance is above it. */
const anyBalance = Number.MIN_SAFE_INTEGER

/**
 * Charges of linked cards of which nobody knows yet how they end, by the login that gets the money. They outlive the
 * payment dialog and, for an hour, the page and the session: who orders again, after a reload, a new sign-in or in another
 * tab, must not pay twice.
 */
export const useChargeStore = defineTopicStore('charge', (topic) => {
  const customerStore = useCustomerStore()
  const open = topic.state((): OpenCharges => ({}))
  const prefix = 'pay'
  const key = () => `charges-${customerStore.customer.getLogin()}`

  async function recall() {
    open.value = (await topic.unlessLeft(getStorageItem<OpenCharges>(key(), prefix))) ?? {}
  }
  useEventListener(window, 'storage', (event) => {
    if (event.key === `${prefix}_${key()}`) recall().catch(GlobalErrorHandler.handleIfThrowable)
  })

  /** The own account can be chosen among the linked ones, too. */
  const placeOf = (login: string) => (login === customerStore.customer.getLogin() ? '' : login)
  const chargeOf = (login: string) => open.value[placeOf(login)]
  function note(login: string, charge: OpenCharge | undefined) {
    open.value = { ...open.value, [placeOf(login)]: charge }
    setStorageItem(key(), open.value, prefix, { lifetime: longestDoubt, tags: [StorageTag.KEPT] })
  }
  const forget = (login: string) => chargeOf(login) && note(login, undefined)
  /** Only if this payment is the one in doubt: a later charge may have taken its place. */
  const forgetEnded = (login: string, payment: PaymentReference) =>
    'paymentId' in payment && payment.paymentId === chargeOf(login)?.paymentId && forget(login)
  // The money may arrive before the bank's answer, and be spent before a dialog looks. It is the dialog that has to hear of it.
  watch(
    () => customerStore.balance.realBalance,
    (balance) =>
      open.value['']?.expected !== anyBalance &&
      hasArrived(open.value[''], balance) &&
      note('', { expected: anyBalance, isChecked: false }),
  )
  return { chargeOf, recall, note, forget, forgetEnded }
})

const hasArrived = (charge: OpenCharge | undefined, balance = anyBalance) =>
  charge?.expected !== undefined && balance >= charge.expected

/**
 * A linked card was charged, and the bank's answer never came: a second press could charge it again. The card stays locked
 * until the balance has been read. Money that has arrived by then counts as the payment's.
 */
export function useChargeDoubt({ recipientLogin: login, balance }: FastPayAccount, arrived: () => void) {
  const store = useChargeStore()
  const charge = computed(() => store.chargeOf(login))
  const state = computed(() => charge.value && (charge.value.isChecked ? 'checked' : 'locked'))

  /** Before the card is charged: the dialog may be gone when the answer comes, or doesn't. A refusal takes it back. */
  function begin(amount: number) {
    const earlier = charge.value
    const before = balance.known()
    store.note(login, { expected: before === undefined ? undefined : before + amount / 2, isChecked: false })
    return () => store.note(login, earlier)
  }
  const amend = (news: Partial<OpenCharge>) => charge.value && store.note(login, { ...charge.value, ...news })

  async function isThere() {
    if (!hasArrived(charge.value, await balance.read())) return false
    store.forget(login)
    arrived()
    return true
  }
  /** For the customer, who may pay again once he has been told how it stands. */
  async function check() {
    if (!(await isThere())) amend({ isChecked: true })
  }

  // Left open by an earlier dialog. A balance that is known from before the charge says nothing of it.
  if (hasArrived(charge.value, balance.known())) store.forget(login)
  else amend({ isChecked: balance.isFresh })

  return { state, begin, answered: (paymentId?: number) => amend({ paymentId }), isThere, check }
}
