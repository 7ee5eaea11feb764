import { computed } from 'vue'
import { useCustomerStore } from '@/session/customer'
import { formatKnownRoubles } from '@/uikit/text/roubles'

/** The account's own money and the colour that says how it stands. */
export function useBalance() {
  const store = useCustomerStore()
  return {
    text: computed(() => formatKnownRoubles(store.balance.realBalance)),
    color: computed(() => {
      const { realBalance = 0, promisedPayment = 0 } = store.balance
      if (store.customer.isBlocked()) return realBalance < 0 ? 'text-error' : ''
      return promisedPayment > 0 ? 'text-warning' : ''
    }),
  }
}
