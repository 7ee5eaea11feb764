/** Taking a domain over from another registrar: an order with the auth code, filled with the administrator, then paid. */
import type {
  FillReceiveOrderRequest,
  PayTypeRecord,
  TransferServiceHttpClient,
} from '@/service-definitions/domainRegistrar.v1'
import type { Handlers } from '../../server/implement'
import { startJob, type Job } from '../../server/jobs'
import { nextId, worldState, type World } from '../../server/world'
import { customer, money } from '../customer'
import { announce } from '../hosting'
import { bonusFor, pay, refuse } from './orders'
import { registeredHere } from './portfolio'
import { findByName, registrationOf, setRegistration } from './records'
import { authCode, hasTrait, toKey } from './registry'
import { pricesOf, registerZoneOf } from './zones'

/** The other registrar takes its time to let go. */
const transferMs = 60_000

const receiveOrders = worldState(() => new Map<number, { fqdn: string; payType: PayTypeRecord }>())
/** By the domain's name. */
const transfers = worldState(() => new Map<string, Job>())

const ownRegistration = (world: World, fqdn: string) => {
  const domain = findByName(world, fqdn)
  return domain && registrationOf(world, domain)
}

function whyNotTransferred(world: World, fqdn: string) {
  const own = ownRegistration(world, fqdn)
  if (!/^[a-z\d-]+(\.[a-z\d-]+)+$/.test(fqdn)) return 'INVALID_DOMAIN'
  if (!registerZoneOf(fqdn)) return 'NOT_AVAILABLE_ZONE'
  if (hasTrait(fqdn, 'stop')) return 'DOMAIN_IN_STOPLIST'
  if (own?.is_our) return 'ALREADY_IN_ZORUN'
  if (own?.transfer_status) return 'ORDER_EXISTS'
  if (own ? !own.registered : hasTrait(fqdn, 'free')) return 'NOT_REGISTERED_DOMAIN'
  if (hasTrait(fqdn, 'alien')) return 'ALIEN_DOMAIN'
  if (hasTrait(fqdn, 'blocked')) return 'BLOCKED_DOMAIN'
  if (hasTrait(fqdn, 'rkn')) return 'RKN_BLOCKED_DOMAIN'
  if (hasTrait(fqdn, 'nowhois')) return 'INTERNAL_ERROR'
  return undefined
}

function emptyFields({ person, legal, international_person, international_legal }: FillReceiveOrderRequest) {
  const administrator = person ?? legal ?? international_person ?? international_legal ?? {}
  return Object.entries(administrator).flatMap(([name, value]) => (value ? [] : [name]))
}

export const transferHandlers: Handlers<typeof TransferServiceHttpClient.endpoints> = {
  check({ fqdn: name }, world) {
    const fqdn = toKey(name)
    const reason = whyNotTransferred(world, fqdn)
    if (reason) return refuse(reason)
    const zone = registerZoneOf(fqdn)!
    const bonus = zone.type === 'CCTLD' && bonusFor(world, zone)
    return {
      success: {
        balance: { price: pricesOf(zone).renew },
        bonus: bonus ? { bonusCount: String(customer(world).bonusDomains[bonus]) } : undefined,
      },
    }
  },
  createReceiveOrder({ fqdn, auth_code, pay_type }, world) {
    const reason = whyNotTransferred(world, fqdn)
    if (reason === 'ORDER_EXISTS') return refuse('ALREADY_TRANSFER')
    if (reason === 'DOMAIN_IN_STOPLIST') return refuse('STOPLIST_DOMAIN')
    if (reason || !findByName(world, fqdn)) return refuse('INVALID_DOMAIN')
    if (hasTrait(fqdn, 'premium')) return refuse('PREMIUM_DOMAIN')
    if (hasTrait(fqdn, 'expiring')) return refuse('EXPIRES_IN_FEW_DAYS')
    if (auth_code !== authCode) return refuse('INVALID_AUTH_CODE')
    if (pay_type.value === 'BALANCE' && money(world).balance < pricesOf(registerZoneOf(fqdn)!).renew)
      return refuse('INSUFFICIENT_FUNDS')
    const id = nextId()
    receiveOrders(world).set(id, { fqdn, payType: pay_type })
    return { order: { id, fqdn, status: 'PENDING' } }
  },
  fillReceiveOrder(request, world) {
    const order = receiveOrders(world).get(request.order_id)
    const registration = order && ownRegistration(world, order.fqdn)
    if (!registration) return refuse('ANOTHER_ORDER_OWNER')
    if (registration.transfer_status || registration.is_our) return refuse('ALREADY_TRANSFER')
    const missing = emptyFields(request)
    if (missing.length)
      return refuse('INVALID_PERSON', JSON.stringify(Object.fromEntries(missing.map((name) => [name, 'empty']))))
    const zone = registerZoneOf(order.fqdn)!
    if (!pay(world, zone, pricesOf(zone).renew, order.payType)) return refuse('INSUFFICIENT_FUNDS')

    registration.transfer_status = 'pending'
    const job = startJob(world, transferMs, () => {
      setRegistration(world, order.fqdn, registeredHere(400, { ns: registration.ns, our_ns: registration.our_ns }))
      announce(world)
    })
    transfers(world).set(order.fqdn, job)
    return { success: {} }
  },
  cancelTransferOrder({ fqdn }, world) {
    const registration = ownRegistration(world, fqdn)
    if (!registration?.transfer_status) return refuse('CANCELATION_FAILED')
    registration.transfer_status = undefined
    transfers(world).get(toKey(fqdn))?.cancel()
    return { transfer_order: { status: 'CANCELED' } }
  },
}
