/** The domain on its way from a typed name to an order. */
import type { FieldSpecification, Zone } from '@/service-definitions/domainRegistrar.v1'
import { GoalTracker } from '@/shell/statistics/metrics'
import { addPrices, multiplyPrice, type Price } from '@/uikit/text/prices'
import { getNamePrice } from '../domainRules'
import type { PremiumInfo } from '../transfer/transferOrders'

/** In the promotion a name in `targetZone` comes free with one in `sourceZone`; `price` is what it would cost. */
export const giftTerms = { price: 949, sourceZone: 'ru', targetZone: 'store' }

export interface GiftDomain {
  /** Empty while the name earns no gift. */
  fqdn: string
  refused: boolean
}

export interface RegisterDomain {
  /** Trimmed and in lower case, else as typed: it may be in Unicode. */
  fqdn: string
  zone: Zone | null
  /** Null for a customer outside the promotion. */
  giftDomain: GiftDomain | null
  /** Years. */
  period: number
  /** A bonus domain pays for it. */
  bonus: boolean
  /** The registry takes no domain without name servers. */
  isDelegationRequired: boolean
  /** Null until the registry has answered: the price is then approximate. */
  premiumCheck: PremiumInfo | null
}

/** The result of the first step: the name, and the fields that its zone asks for. */
export interface CheckedName {
  registerDomain: RegisterDomain & { zone: Zone }
  requiredFieldsPerson: FieldSpecification[]
  requiredFieldsLegal: FieldSpecification[]
}

/** At the first dot. */
export function splitFqdn(fqdn: string) {
  const [name = '', ...zone] = fqdn.split('.')
  return { name, zone: zone.join('.') }
}

/** The gift's name, if one is to be registered. */
export const activeGift = ({ giftDomain }: RegisterDomain) => (giftDomain?.refused ? '' : (giftDomain?.fqdn ?? ''))

/** The first year costs the registration, each further one a renewal. */
export const priceOver = (period: number, { price, renew }: Record<'price' | 'renew', Price>) =>
  addPrices([price, multiplyPrice(renew, period - 1)])

/**
 * A first year may be free, a renewal isn't: without its price, three years would be sold at the price of one, and a name
 * beyond Latin for nothing where the zone has prices only for the others.
 */
export function totalPrice({ fqdn, zone, period }: Pick<RegisterDomain, 'fqdn' | 'zone' | 'period'>): Price {
  const prices = getNamePrice(fqdn, zone)
  return prices.renew || (prices.price && period === 1) ? priceOver(period, prices) : undefined
}

export const reachStep = (subGoal: string, values?: Record<string, unknown>) =>
  GoalTracker.reachGoal('domains_register_flow', { subGoal, ...values })
