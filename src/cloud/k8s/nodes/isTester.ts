import { useCustomerStore } from '@/session/customer'

/** Customers who try what isn't offered to everybody yet. */
export function isTester() {
  const { customer } = useCustomerStore()
  return customer.isDev() && customer.isK8sTesting()
}
