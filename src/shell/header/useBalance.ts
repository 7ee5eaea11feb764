import { computed } from 'vue'
import { currentLocale } from '@/core/text/i18n'
import { useCustomerStore } from '@/session/customer'
import { formatMoney } from '@/uikit/text/formatters'

/** The account's own money and the colour that says how it stands. */
export function useBalance() {
  const store = useCustomerStore()
  return {
    text: computed(() => formatMoney(store.balance.realBalance, 'RUB', { locale: currentLocale() })),
    color: computed(() => {
      if (store.customer.isBlocked()) return store.balance.realBalance < 0 ? 'text-error' : ''
      return store.balance.promisedPayment > 0 ? 'text-warning' : ''
    }),
  }
}
