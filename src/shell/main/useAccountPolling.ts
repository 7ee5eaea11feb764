import { onMounted, onUnmounted } from 'vue'
import { useCustomerStore } from '@/session/customer'

/** Asks for the customer's record every 20 seconds while it says that the account is not ready. */
export function useAccountPolling(isDue: () => boolean) {
  const customerStore = useCustomerStore()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isShown = false

  const wait = () => void (timer = setTimeout(ask, 20_000))
  async function ask() {
    try {
      await customerStore.clearCache()
      await customerStore.loadCustomer()
    } catch {
      // The next question comes in 20 seconds.
    }
    if (isShown && isDue()) wait()
  }
  onMounted(() => {
    isShown = true
    wait()
  })
  onUnmounted(() => {
    isShown = false
    clearTimeout(timer)
  })
}
