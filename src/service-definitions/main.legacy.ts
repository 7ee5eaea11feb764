import type { CustomerRecord } from './customerRecord'
import { aboutMoney, defineService, panel, type Empty } from './defineService'

/** A read although it travels as POST: kept, shared and asked again in the background like any other. */
const read = { clientCacheable: true, invalidateCache: false, backgroundInvalidateCache: true, share: true }

export class CustomerServiceHttpClient extends defineService('legacy.CustomerServiceHttpClient', {
  /** It names the free days, which an order would cost unasked. */
  getCustomer: panel<Empty, CustomerRecord>('main', 'get_customer', { ...read, ...aboutMoney.defaults }),
}) {}
