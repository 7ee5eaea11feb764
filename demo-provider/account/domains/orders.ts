/** What the registrar does for money: registering and renewing. */
import { toUnicode } from '@/core/text/domainNames'
import type {
  PayTypeRecord,
  RegisterRequest,
  RegistrationServiceHttpClient,
  RenewServiceHttpClient,
  Zone,
} from '@/service-definitions/domainRegistrar.v1'
import { day } from '../../server/dates'
import { isSwitchedOn } from '../../server/features'
import type { Handlers } from '../../server/implement'
import { startJob } from '../../server/jobs'
import { nextId, worldState, type World } from '../../server/world'
import { charge, customer, money } from '../customer'
import { announce, findSite, hosting, newDomain } from '../hosting'
import { administratorOf, administrators } from './administrators'
import { confirmAdministrator, domainsOfAdministrator, openOperation } from './identityOperations'
import { siteNamed } from './list'
import { providerNameServers, registeredHere } from './portfolio'
import { findByName, pendingRegistrations, registrationOf, setRegistration, type PendingRegistration } from './records'
import { administratorFor } from './registrants'
import { hasTrait, isPremium, toKey } from './registry'
import { isDelegationRequired, pricesOf, registerZoneOf } from './zones'

/** How long a registry takes. */
const registryMs = 10_000
/**
 * The type parameter keeps the literal code, so that the answer fits the union of codes its
 * endpoint declares.
 */
export const refuse = <Code extends string>(code: Code, message?: string) => ({ error: { code, message } })

/** Under which name the customer holds a bonus year for the zone, if he does. */
export function bonusFor(world: World, zone: Zone) {
  const { bonusDomains, radixZones } = customer(world)
  const name = toUnicode(zone.name)
  // The zone's own bonus goes before the shared `radix` one, and a count of 0 is passed over: with
  // `{ online: 0, radix: 2 }` and `online` among radixZones the answer is `radix`.
  return [name, ...(radixZones.includes(name) ? ['radix'] : [])].find((kind) => bonusDomains[kind])
}

/** False when neither money nor bonus suffices. */
export function pay(world: World, zone: Zone, price: number, { value }: PayTypeRecord) {
  // Any value other than BALANCE is paid with a bonus, and the price then plays no part.
  if (value === 'BALANCE') return charge(world, price)
  const kind = bonusFor(world, zone)
  const own = customer(world)
  // bonusFor names only a kind whose count is not 0, so the count can't fall below zero here.
  if (kind) own.bonusDomains = { ...own.bonusDomains, [kind]: own.bonusDomains[kind]! - 1 }
  return Boolean(kind)
}

/**
 * Works on ASCII names, so .рф appears in its encoded form. The answer decides whether the state's
 * portal comes into play.
 */
const isNational = (fqdn: string) => /\.(ru|su|xn--p1ai)$/.test(fqdn)
/**
 * Fractions and NaN fail the integer test; the zone's longest period is itself still allowed.
 */
const isPeriod = (zone: Zone, years: number) => Number.isInteger(years) && years >= 1 && years <= zone.max_period!

function forget(world: World, order: PendingRegistration) {
  const orders = pendingRegistrations(world)
  // The order must still be listed: with an index of -1 splice would remove the last order,
  // somebody else's. That is why cancel stops the job before it calls this.
  orders.splice(orders.indexOf(order), 1)
  announce(world)
}

/** Without a person, a national domain waits until the state's portal has named one. */
function startRegistration(world: World, request: RegisterRequest, paid: number, awaitsPortal = false) {
  // `paid` is kept on the order because cancel gives back exactly that sum.
  const order: PendingRegistration = { id: nextId(), fqdn: request.fqdn, paid }
  pendingRegistrations(world).push(order)
  if (awaitsPortal)
    order.token = openOperation(world, {
      name: 'register',
      domains: [order.fqdn],
      // Cancelling takes the order off the list, and with that the operation at the portal is no
      // longer wanted.
      isWanted: () => pendingRegistrations(world).includes(order),
      apply(signatory) {
        order.token = undefined
        // The contacts on record are kept unless the signatory brings his own, as his fields are
        // spread after them. Only then does the order go to the registry; `person_id` is empty on
        // this path, so sendToRegistry does not overwrite the administrator set here.
        const { id, emails, phones } = administratorOf(world, order.fqdn)
        administrators(world).set(order.fqdn, { id, emails, phones, ...signatory, is_esia_confirmed: true })
        sendToRegistry(world, order, request)
      },
    })
  else sendToRegistry(world, order, request)
  return order
}

/**
 * Does the part that takes time. Until the job has run, the order stays pending and the account's
 * domains are unchanged.
 */
function sendToRegistry(
  world: World,
  order: PendingRegistration,
  { fqdn, period, person_id, ns_server = [], options = {} }: RegisterRequest,
) {
  // Looked up when the order is sent, not when the registry answers. Without a `person_id` it
  // stays empty, and the job leaves the administrators alone.
  const administrator = person_id && administratorFor(world, person_id, fqdn)
  // Kept on the order so that cancel can stop it. An order still waiting for the portal has no job
  // yet.
  order.job = startJob(world, registryMs, () => {
    const site = options.site?.new ? siteNamed(world, fqdn) : findSite(world, options.site?.site_id)
    // siteNamed may answer with a reason instead of a site. The money is paid by now, so the
    // domain is then registered without a site.
    const siteId = typeof site === 'object' ? site.id : undefined
    // An unregistered name may be in the account already; its entry is kept, as a second one would
    // list the domain twice.
    if (!findByName(world, fqdn))
      hosting(world).domains.push(newDomain(fqdn, { siteId, ssl: options.ssl ? 'le_set' : 'none' }))
    // One of the provider's servers in the list is enough to keep the defaults of registeredHere,
    // since spreading `false` adds nothing. Otherwise the customer's servers are recorded, and an
    // empty list leaves the domain with none.
    const facts = {
      ...(!ns_server.some(({ server }) => providerNameServers.includes(server)) && {
        our_ns: false,
        ns: ns_server.map(({ server, ip }) => ({ name: server, ip })),
      }),
      auto_prod: options.auto_renew,
      register_order_stage: 'FINISH',
      register_order_status: 'SUCCESS',
    } as const
    if (administrator) administrators(world).set(fqdn, { id: nextId(), ...administrator })
    // Two years make 730 days. The date of registration has to be given, because registeredHere
    // reckons it as 730 days before the expiry, which for one year would lie a year back.
    setRegistration(world, fqdn, registeredHere(365 * period, { ...facts, date_register: day() }))
    // Comes last, since it also announces the change: by then domain, administrator and
    // registration are all in place.
    forget(world, order)
  })
}

/** Letters sent, by the domain's name. */
const verificationLetters = worldState(() => new Map<string, number>())

export const registrationHandlers: Handlers<typeof RegistrationServiceHttpClient.endpoints> = {
  // All refusals come before payment or are the payment's own, so a refused request costs nothing.
  register(request, world, call) {
    const { fqdn: name, period, ns_server = [], options } = request
    const fqdn = toKey(name)
    const zone = registerZoneOf(fqdn)
    const own = findByName(world, fqdn)
    if (!zone) return refuse('INVALID_DOMAIN')
    if (!isPeriod(zone, period)) return refuse('INVALID_PERIOD')
    // A domain that is in the account but unregistered may be ordered; a foreign name is judged by
    // its trait.
    if (own ? registrationOf(world, own).registered : hasTrait(fqdn, 'taken')) return refuse('ALREADY_REGISTERED')
    if (pendingRegistrations(world).some((order) => order.fqdn === fqdn)) return refuse('ORDER_EXISTS')
    if (hasTrait(fqdn, 'stop')) return refuse('STOPLIST_DOMAIN')
    if (isPremium(fqdn)) return refuse('PREMIUM_DOMAIN')
    if (hasTrait(fqdn, 'reserved')) return refuse('RESERVED_DOMAIN')
    if (hasTrait(fqdn, 'alien')) return refuse('ANOTHER_DOMAIN_OWNER')
    // A single name server is never enough. None at all is accepted where the zone does not
    // require delegation.
    if (ns_server.length < 2 && (ns_server.length || isDelegationRequired(fqdn))) return refuse('MIN_NS_COUNT')
    const { price, renew } = pricesOf(zone)
    const isBonus = period === 1 && bonusFor(world, zone)
    // The first year costs `price`, each further one `renew`: with 200 and 300, three years come
    // to 200 + 300 × 2 = 800. A bonus is used only for a period of exactly one year.
    const paid = isBonus ? 0 : price + renew * (period - 1)
    if (!pay(world, zone, paid, { value: isBonus ? 'BONUS' : 'BALANCE' })) return refuse('INSUFFICIENT_FUNDS')

    // Only a national domain ordered without a person waits; if a person is named, the order goes
    // straight to the registry.
    const awaitsPortal = isSwitchedOn(call, 'esia') && !request.person_id && isNational(fqdn)
    const order = startRegistration(world, { ...request, fqdn }, paid, awaitsPortal)
    const gift = options?.parameters?.find(({ key }) => key === 'promoDomain')
    // The gift is an order of its own for one year, with the same person and options. It has 0 as
    // paid, so cancelling it returns no money.
    if (gift && customer(world).promotions.includes('giftStore'))
      startRegistration(world, { ...request, fqdn: toKey(gift.value), period: 1 }, 0)
    return { order: { id: order.id, fqdn, status: 'PENDING', token: order.token } }
  },
  cancel({ id }, world) {
    const order = pendingRegistrations(world).find((order) => String(order.id) === id)
    if (!order) return refuse('ORDER_PROCESSED')
    // Must be stopped, or the registry's answer would still register a domain whose price has been
    // returned.
    order.job?.cancel()
    money(world).balance += order.paid
    forget(world, order)
    return { success: {} }
  },
  countDomain: ({ zone_name }, world) => ({
    count: hosting(world).domains.filter((domain) => {
      // Names outside the zones on sale have no zone and are not counted. The zones asked for are
      // brought to key form, as the stored names are in it.
      const zone = registerZoneOf(domain.fqdn)
      return zone && zone_name.map(toKey).includes(zone.name) && registrationOf(world, domain).is_our
    }).length,
  }),
  checkPremium: ({ fqdn }) => ({
    success: hasTrait(fqdn, 'premium')
      ? { premium: true, register_price: 185_000, renew_price: 24_000 }
      : { premium: isPremium(fqdn) },
  }),
  resendVerification({ fqdn }, world) {
    const domain = findByName(world, fqdn)
    if (!domain || !registrationOf(world, domain).is_our) return refuse('VERIFICATION_NOT_REQUIRED')
    if (registrationOf(world, domain).is_verified) return refuse('ALREADY_VERIFIED')
    const sent = verificationLetters(world).get(domain.fqdn) ?? 0
    // Three letters go out for a domain; the fourth request is refused.
    if (sent >= 3) return refuse('OUT_OF_LIMIT')
    verificationLetters(world).set(domain.fqdn, sent + 1)
    return { order: { status: 'SENT' } }
  },
}

export const renewHandlers: Handlers<typeof RenewServiceHttpClient.endpoints> = {
  getPrice({ fqdn, period }) {
    const zone = registerZoneOf(toKey(fqdn))
    if (!zone) return { error: 'INVALID_DOMAIN' }
    // The period is converted first because isPeriod rejects anything that is not a number. At 300
    // a year, `3` gives 900.
    return isPeriod(zone, Number(period))
      ? { price: pricesOf(zone).renew * Number(period) }
      : { error: 'INVALID_PERIOD' }
  },
  renew({ fqdn, period, pay_type }, world, call) {
    const domain = findByName(world, fqdn)
    const zone = domain && registerZoneOf(domain.fqdn)
    const registration = domain && registrationOf(world, domain)
    if (!zone || !registration?.is_our) return refuse('INVALID_DOMAIN')
    if (registration.inStopList) return refuse('STOPLIST_DOMAIN')
    // Set both while the portal is awaited (`esia`) and while the registry works (`pending`), so a
    // second renewal can't be paid for in the meantime.
    if (registration.renew_order_status) return refuse('ORDER_EXISTS')
    if (registration.renew_availability?.status === 'prohibited') return refuse('RENEW_PROHIBITED')
    // A registration with no renew_availability at all ends here too.
    if (registration.renew_availability?.status !== 'available') return refuse('INVALID_INTERVAL')
    // A bonus is worth one year, so it can't pay for a longer period.
    if (!isPeriod(zone, period) || (pay_type.value === 'BONUS' && period > 1)) return refuse('INVALID_PERIOD')
    if (!pay(world, zone, pricesOf(zone).renew * period, pay_type)) return refuse('INSUFFICIENT_FUNDS')

    // Shared by both paths: called at once, or by the portal operation when it is confirmed.
    // Payment has been taken before either.
    const prolong = () => {
      Object.assign(registration, { renew_order_status: 'pending', renew_esia_token: undefined })
      startJob(world, registryMs, () => {
        // Relies on the date beginning with its year: `2025-03-01` and a period of 2 give
        // `2027-03-01`.
        registration.date_expire = registration.date_expire!.replace(/^\d+/, (year) => String(Number(year) + period))
        registration.renew_order_status = undefined
        registration.renew_availability = { status: 'unavailable' }
        announce(world)
      })
    }
    const administrator = administratorOf(world, domain.fqdn)
    const usesPortal =
      isSwitchedOn(call, 'esia') && (customer(world).isDeveloper || isSwitchedOn(call, 'esia-required'))
    // Once confirmed, an administrator is not sent to the portal again, and his later renewals go
    // straight on.
    if (usesPortal && isNational(domain.fqdn) && !administrator.is_esia_confirmed) {
      registration.renew_order_status = 'esia'
      registration.renew_esia_token = openOperation(world, {
        name: 'renew',
        administrator,
        domains: domainsOfAdministrator(world, administrator),
        renewFqdn: domain.fqdn,
        // The signatory's data are not used: confirmAdministrator gets no new data and only marks
        // each record with this administrator's hash as confirmed, which is why the operation
        // lists all his domains.
        apply() {
          confirmAdministrator(world, administrator)
          prolong()
        },
      })
    } else prolong()
    // The token is there only if the portal has to be visited; prolong clears it.
    return { renew_order: { id: nextId(), status: 'PENDING', token: registration.renew_esia_token } }
  },
}
