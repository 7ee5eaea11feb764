/** Listing, adding and removing domains, and what the registries say of them. */
import { toAsciiDomain, toUnicode } from '@/core/text/domainNames'
import { DomainLinkError, DomainWhoisError } from '@/service-definitions/domains.legacy'
import type { World } from '../../server/world'
import { customer } from '../customer'
import { addSite, announce, findDomain, findSite, hosting, newDomain, type HostedDomain } from '../hosting'
import { verifiedOwners } from './administrators'
import {
  domainRecords,
  findByName,
  listOf,
  pendingRegistrations,
  registrationOf,
  subdomainsOf,
  type DomainHandlers,
} from './records'
import { hasTrait, isPremium, toKey } from './registry'
import { addZoneOf, addZones, isDelegationRequired } from './zones'

/**
 * Expects the name in the form toKey gives, which is what addDomain passes. The checks run from
 * top to bottom and the first that applies decides, so their order settles which refusal a name
 * with several troubles gets.
 */
function whyNotAdded(world: World, fqdn: string): keyof typeof DomainLinkError | undefined {
  // Needs at least one dot and takes an asterisk only as the whole first label: `*.shop.ru`
  // passes, `shop` and `*.*.ru` do not. Capitals and letters outside ASCII fail here too.
  if (!/^(\*\.)?([a-z\d_-]+\.)+[a-z\d-]+$/.test(fqdn)) return 'CantAdd'
  // These are the limits of DNS itself: a label of 63 characters still passes, one of 64 does not.
  if (fqdn.length > 253 || fqdn.split('.').some((label) => label.length > 63)) return 'TooLong'
  if (findByName(world, fqdn)) return 'AlreadyAdded'
  if (fqdn.startsWith('www.')) return 'CantAddWWW'
  if (!addZoneOf(fqdn)) return 'IncorrectZone'
  if (hasTrait(fqdn, 'alien')) return 'DomainOnAnotherAccount'
  if (hasTrait(fqdn, 'blocked')) return 'DomainBlocked'
  if (hasTrait(fqdn, 'limit')) return 'SiteAmountError'
  // hiddenPersonVerifyConfirm puts the name into verifiedOwners, so the same request gets past
  // this check once the code has been confirmed.
  if (hasTrait(fqdn, 'hidden') && !verifiedOwners(world).has(fqdn)) return 'HidePersonError'
  // A wildcard needs its parent in the account: for `*.shop.ru` the name looked up is `shop.ru`.
  if (fqdn.startsWith('*.') && !findByName(world, fqdn.slice(2))) return 'CantAdd'
  return undefined
}

/** The site of that directory, made when it is not there; or why it can't be. */
export const siteNamed = (world: World, directory: string) =>
  hosting(world).sites.find(({ name }) => name === directory) ?? addSite(world, directory)

/** Removes the domain with all names below it. */
export function removeDomain(world: World, domain: HostedDomain) {
  // Collected before the list changes. Entries are compared by identity, so `domain` has to be the
  // object from this account's own list, not a copy.
  const gone = new Set([domain, ...subdomainsOf(world, domain)])
  hosting(world).domains = hosting(world).domains.filter((other) => !gone.has(other))
  announce(world)
}

/** Absent for a name that nobody has registered. */
function whoisOf(world: World, fqdn: string) {
  const domain = findByName(world, fqdn)
  // A name outside the account counts as registered elsewhere unless it has the trait `free`. This
  // short answer has no `is_our`, which is why checkDomainTransferAvailable tests for the key
  // first.
  if (!domain) return hasTrait(fqdn, 'free') ? undefined : { whois_registrar: 'RU-CENTER-RU' }
  const registration = registrationOf(world, domain)
  return registration.registered ? registration : undefined
}

export const listHandlers = {
  loadAddZones: () => addZones,
  loadDomains: (_, world) => domainRecords(world),
  getSiteList: (_, world) => ({ sites: hosting(world).sites.map(({ id, name }) => ({ id, path: name })) }),

  addDomain({ list, linkType, target = '' }, world) {
    const errors: Record<string, DomainLinkError> = {}
    // An accepted name yields one entry; a refused one yields an empty array, which flatMap drops,
    // and is found only in `errors`, under the spelling the customer typed.
    const result = listOf(list).flatMap((name) => {
      const refuse = (error: keyof typeof DomainLinkError) => {
        errors[name] = DomainLinkError[error]
        return []
      }
      const fqdn = toKey(name)
      const reason = whyNotAdded(world, fqdn)
      if (reason) return refuse(reason)
      // For `each_new_site`, `*.shop.ru` gives the directory `all.shop.ru`, cut to 64 characters.
      // A link type that is not in this table gives undefined, and then no site is looked up or
      // made.
      const directory = { each_new_site: fqdn.replace('*.', 'all.').slice(0, 64), site_path: target }[linkType]
      const site = directory === undefined ? undefined : siteNamed(world, directory)
      // siteNamed answers with a string instead of a site when none could be made, and the string
      // is the reason.
      if (typeof site === 'string') return refuse(site === 'limit' ? 'SiteAmountError' : 'LinkError')
      const siteId = linkType === 'site_id' ? findSite(world, target)?.id : site?.id
      // An unknown site id has to be refused before the push, or the domain would be added without
      // the site that was asked for. With other link types a missing site is allowed.
      if (linkType === 'site_id' && !siteId) return refuse('LinkError')
      // Pushed at once, so later names of the same list see it: `shop.ru` followed by `*.shop.ru`
      // works in one request, and a repeated name gets AlreadyAdded.
      hosting(world).domains.push(newDomain(fqdn, { siteId }))
      return { fqdn: toUnicode(fqdn) }
    })
    announce(world)
    return { result, errors }
  },
  deleteDomain({ id }, world) {
    const domain = findDomain(world, id)
    // The account's own host name can't be deleted by its id.
    if (!domain || domain.fqdn === customer(world).accountHost) return { answer: false }
    removeDomain(world, domain)
    return { answer: true }
  },
  setAutoRenew({ id, status }, world) {
    const domain = findDomain(world, id)
    const registration = domain && registrationOf(world, domain)
    // Covers an unknown id as well as a domain registered elsewhere; both get an empty answer and
    // nothing changes.
    if (!registration?.is_our) return {}
    registration.auto_prod = status === '1'
    return { status: registration.auto_prod ? 1 : 0 }
  },

  checkDomainTransferAvailable({ fqdn }, world) {
    if (hasTrait(fqdn, 'nowhois')) return { code: DomainWhoisError.LookupFailed }
    const whois = whoisOf(world, fqdn)
    if (!whois) return { code: DomainWhoisError.NotRegistered }
    // Only a registration held here succeeds; one known merely from whois gets code 1.
    return 'is_our' in whois && whois.is_our ? { result: 'success', registrar: whois.registrar } : { code: 1 }
  },
  getWhoisByFqdn({ fqdn }, world) {
    const whois = whoisOf(world, listOf(fqdn)[0] ?? '')
    return whois ? [{ registrar: whois.whois_registrar }] : []
  },
  isSimplifyTransfer: () => false,
  isRegisterAvailable({ fqdn: name, zone }, world) {
    const fqdn = toKey(`${name}.${toAsciiDomain(zone)}`)
    const own = findByName(world, fqdn)
    return {
      on_this_account: Boolean(own),
      in_system: Boolean(own) || hasTrait(fqdn, 'alien'),
      is_registered: own ? registrationOf(world, own).registered : hasTrait(fqdn, 'taken') || hasTrait(fqdn, 'alien'),
      orderExists: pendingRegistrations(world).some((order) => order.fqdn === fqdn),
      inStopList: hasTrait(fqdn, 'stop'),
      premium: isPremium(fqdn),
      reserved: hasTrait(fqdn, 'reserved'),
      is_delegation_required: isDelegationRequired(fqdn),
      pay_type: 1,
    }
  },
} satisfies DomainHandlers
