import { toShownName } from '../domainRules'
import { useDomainStore } from '../domainStore'

export const isRuOrRf = (zone: string) => ['ru', 'рф'].includes(toShownName(zone)) // ru only

const priceBeforeNewYear = 179

/** What a name in the zone costs without the New Year promotion; absent where that changes nothing. */
export const regularPrice = (zone: string) =>
  useDomainStore().promoNewYear2026IsActive && isRuOrRf(zone) ? priceBeforeNewYear : undefined
