import { ref } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { useCustomerStore } from '@/session/customer'

/**
 * A linked card was charged, and the bank's answer never came: a second press could charge it again. The card stays locked
 * until the customer has had the balance read. Money that has arrived by then counts as the payment's.
 */
export function useChargeDoubt(arrived: () => void) {
  const customerStore = useCustomerStore()
  const state = ref<'none' | 'locked' | 'checked'>('none')
  let expected: number | undefined

  async function lookUp() {
    await customerStore.loadBalance({ force: true })
    const { realBalance } = customerStore.balance
    if (expected === undefined || realBalance === undefined || realBalance < expected) return false
    state.value = 'none'
    arrived()
    return true
  }

  /** In roubles; `before` is the balance before the charge. Where that was unknown, nothing shows that money has arrived. */
  async function begin(amount: number, before: number | undefined) {
    expected = before === undefined ? undefined : before + amount
    state.value = 'locked'
    await lookUp().catch(GlobalErrorHandler.ignoreUnlessThrowable)
  }

  async function check() {
    if (!(await lookUp())) state.value = 'checked'
  }

  return { state, begin, check }
}
