import { useCustomerStore } from '@/session/customer'

/** What is still being tested is offered to these customers alone. */
export function isTester() {
  const { customer } = useCustomerStore()
  return customer.isDev() && customer.isK8sTesting()
}
