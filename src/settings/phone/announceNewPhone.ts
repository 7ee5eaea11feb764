import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { useCustomerStore } from '@/session/customer'
import { showNotification } from '@/uikit/feedback/notifications'

/** The number has changed whatever becomes of the reload, which reports its own failure. */
export function announceNewPhone(message: string) {
  showNotification({ type: 'success', message })
  useCustomerStore().reloadCustomer().catch(GlobalErrorHandler.handleError)
}
