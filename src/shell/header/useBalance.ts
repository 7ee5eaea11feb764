import { computed } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { formatRoubles } from '@/uikit/text/roubles'

/** The account's own money and the colour that says how it stands. */
export function useBalance() {
  const store = useCustomerStore()
  return {
    text: computed(() => formatRoubles(store.balance.realBalance)),
    color: computed(() => {
      if (store.customer.isBlocked()) return store.balance.realBalance < 0 ? 'text-error' : ''
      return store.balance.promisedPayment > 0 ? 'text-warning' : ''
    }),
  }
}
