/** The world outside the account. What is true of a name there, its first word says: "premium-shop.com", "ipv6.shop.ru". */
import { toAsciiDomain } from '@/core/text/domainNames'

export const nameTraits = {
  free: 'nobody has registered it',
  taken: 'registered by somebody else',
  premium: 'sold at its own price',
  unpriced: 'premium too, at a price that only the support can tell',
  reserved: 'kept back by the registry',
  stop: 'in the stop list',
  alien: 'lies on another account',
  blocked: 'blocked on the hosting',
  rkn: 'blocked by the supervisory authority',
  hidden: 'its administrator is hidden until the customer has entered a code',
  limit: 'gets no site, as if the plan were full',
  nowhois: 'its registry does not answer',
  expiring: 'has less than a week left at its registrar',
  // What keeps the free authority from issuing a certificate
  malware: 'listed as harmful',
  elsewhere: 'its A record leads to another server',
  ipv6: 'has an AAAA record',
  undelegated: 'served by other name servers',
  broken: 'the authority fails without a reason',
} as const

export const hasTrait = (fqdn: string, trait: keyof typeof nameTraits) => fqdn.split(/[-.]/)[0] === trait
export const isPremium = (fqdn: string) => hasTrait(fqdn, 'premium') || hasTrait(fqdn, 'unpriced')

/** The one code that other registrars have given out. */
export const authCode = 'Zorun-2026'

/** A name as the provider stores it: in ASCII and small letters. */
export const toKey = (name = '') => toAsciiDomain(name.trim().toLowerCase())
