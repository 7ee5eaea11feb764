import { isFeatureEnabled } from '@/core/features'
import type { CustomerModel } from '@/session/customerModel'

/** Where the customer gets a greater plan; nothing while that section is off. */
export function planPage(customer: Pick<CustomerModel, 'isFreeHosting'>) {
  const section = customer.isFreeHosting() ? 'switchtopaid' : 'services'
  return isFeatureEnabled(section) ? `/${section}` : undefined
}
