import { useCustomerStore } from '@/session/customer'
import { usePolling } from '@/session/usePolling'

/** Asks for the customer's record every 20 seconds while it says that the account is not ready. */
export function useAccountPolling(isDue: () => boolean) {
  const customerStore = useCustomerStore()
  usePolling({
    ask: () => customerStore.reloadCustomer(),
    interval: 20_000,
    waitsFirst: true,
    when: isDue,
  })
}
