import { computed, watch } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import type { FastPayAccount } from './behavior'

interface OpenCharge {
  /** The balance with the money on it; nothing where the balance before was unknown. */
  expected: number | undefined
  /** The balance has been read since, and the money was not there. */
  isChecked: boolean
}

/**
 * Charges of linked cards of which nobody knows yet how they end, by the login that gets the money. They outlive the
 * payment dialog: who closes it and orders again must not pay a second time.
 */
export const useChargeStore = defineTopicStore('charge', (topic) => {
  const customerStore = useCustomerStore()
  const open = topic.state((): Partial<Record<string, OpenCharge>> => ({}))
  const forget = (login: string) => void delete open.value[login]
  // The money may arrive while no dialog looks, and be spent before the next one does.
  watch(
    () => customerStore.balance.realBalance,
    (balance) => hasArrived(open.value[''], balance) && forget(''),
  )
  return { open, forget }
})

const hasArrived = (charge: OpenCharge | undefined, balance: number | undefined) =>
  charge?.expected !== undefined && balance !== undefined && balance >= charge.expected

/**
 * A linked card was charged, and the bank's answer never came: a second press could charge it again. The card stays locked
 * until the balance has been read. Money that has arrived by then counts as the payment's.
 */
export function useChargeDoubt({ recipientLogin: login, balance }: FastPayAccount, arrived: () => void) {
  const store = useChargeStore()
  const charge = computed(() => store.open[login])
  const state = computed(() => charge.value && (charge.value.isChecked ? 'checked' : 'locked'))

  /** Before the card is charged: the dialog may be gone when the answer comes, or doesn't. */
  function begin(amount: number) {
    const before = balance.known()
    store.open[login] = { expected: before === undefined ? undefined : before + amount, isChecked: false }
  }

  async function isThere() {
    if (!hasArrived(charge.value, await balance.read())) return false
    store.forget(login)
    arrived()
    return true
  }
  /** For the customer, who may pay again once he has been told how it stands. */
  async function check() {
    if (!(await isThere()) && charge.value) charge.value.isChecked = true
  }

  // Left open by an earlier dialog; this one has just read the balance.
  if (hasArrived(charge.value, balance.known())) store.forget(login)
  else if (charge.value) charge.value.isChecked = balance.known() !== undefined

  return { state, begin, isThere, check, forget: () => store.forget(login) }
}
