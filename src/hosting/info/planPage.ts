import type { CustomerModel } from '@/session/customerModel'
import { isPageOpen } from '@/shell/routing/access'

/** Where the customer gets a greater plan; nothing where that page is closed to his account. */
export function planPage(customer: Pick<CustomerModel, 'isFreeHosting'>) {
  const page = customer.isFreeHosting() ? '/switchtopaid' : '/services'
  return isPageOpen(page) ? page : undefined
}
