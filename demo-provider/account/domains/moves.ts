/** Handing a domain to another account. Both accounts list the order until the receiver has answered. */
import { DomainMoveOrderError, type DomainMoveOrder } from '@/service-definitions/domains.legacy'
import { nextId, worldOf, worldState, type World } from '../../server/world'
import { customer } from '../customer'
import { announce, hosting, newDomain } from '../hosting'
import { removeDomain } from './list'
import { findByName, refusal, registrationOf, setRegistration, subdomainsOf, type DomainHandlers } from './records'
import { toKey } from './registry'

const newOrder = (
  name: string,
  from: string,
  to: string,
  withSubdomains = true,
  withEmail = true,
): DomainMoveOrder => ({
  domain: toKey(name),
  params: { orderID: nextId(), stage: 'unconfirmed', from, to, withSubdomains, withEmail },
})

/**
 * Only demo accounts start with orders: one they give away and two they are offered, the last
 * without subdomains. These objects are put into this account's list alone, unlike those of
 * createMoveOrder, which go into both.
 */
const moveOrders = worldState<DomainMoveOrder[]>(({ login, kind, copy }) =>
  kind === 'demo'
    ? [
        newOrder(`gift-${login}.ru`, login, `cloud${copy}`),
        newOrder(`подарок-${login}.рф`, `agency${copy}`, login),
        newOrder(`present-${login}.com`, `agency${copy}`, login, false),
      ]
    : [],
)

/**
 * Looks only in the asking account's list, so nobody reaches an order he is not a party to. The id
 * is compared as text because requests carry it so.
 */
const findOrder = (world: World, id: string) => moveOrders(world).find(({ params }) => String(params.orderID) === id)

function endOrder(order: DomainMoveOrder) {
  for (const login of [order.params.from, order.params.to]) {
    const orders = moveOrders(worldOf(login)!)
    // The check matters: for an order that is in one list only, indexOf would give -1 in the
    // other, and splice would then take out that list's last order.
    if (orders.includes(order)) orders.splice(orders.indexOf(order), 1)
  }
  return {}
}

function handOver({ domain: fqdn, params }: DomainMoveOrder, receiver: World) {
  const giver = worldOf(params.from)!
  const domain = findByName(giver, fqdn)
  // Must be gathered before removeDomain, which takes the names below along with the domain.
  // Without `withSubdomains` they leave the giver and do not reach the receiver.
  const below = domain && params.withSubdomains ? subdomainsOf(giver, domain) : []
  if (domain) {
    setRegistration(receiver, fqdn, registrationOf(giver, domain))
    removeDomain(giver, domain)
  }
  // The entries are made anew from the names alone, so the giver's link to a site does not come
  // along. This also runs when the giver no longer has the domain; then no registration is passed
  // on.
  hosting(receiver).domains.push(newDomain(fqdn), ...below.map((subdomain) => newDomain(subdomain.fqdn)))
  announce(receiver)
}

export const moveHandlers = {
  getMoveOrders: (_, world) => moveOrders(world),
  createMoveOrder({ fullFqdn, custLogin, withSubdomain, withEmail }, world) {
    const refuse = (error: keyof typeof DomainMoveOrderError) => ({ error: DomainMoveOrderError[error] })
    const domain = findByName(world, fullFqdn)
    const receiver = worldOf(custLogin.trim())
    if (!domain) return refuse('ERROR_DOMAIN_NOT_FOUND')
    if (!receiver) return refuse('ERROR_CUSTOMER_NOT_FOUND')
    if (receiver === world) return refuse('ERROR_CANNOT_MOVE_TO_SELF')
    if (receiver.kind === 'deleted' || customer(receiver).blocked) return refuse('ERROR_CUSTOMER_INACTIVE')
    if (customer(receiver).plan.group === 'free') return refuse('ERROR_DOMAIN_LIMIT_RECEIVER')
    // The list holds orders in both directions, and any of them for this domain blocks a new one.
    if (moveOrders(world).some((order) => order.domain === domain.fqdn)) return refuse('ERROR_SAME_ORDER_EXISTS')
    const order = newOrder(domain.fqdn, world.login, receiver.login, withSubdomain === '1', withEmail === '1')
    // Both lists get the same object, since endOrder finds it by identity.
    moveOrders(world).push(order)
    moveOrders(receiver).push(order)
    return { error: DomainMoveOrderError.ERROR_NO_ERROR, order }
  },
  // Open to either side: the giver withdraws the order with it, the receiver declines.
  cancelMoveOrder({ orderID }, world) {
    const order = findOrder(world, orderID)
    return order ? endOrder(order) : refusal(1)
  },
  acceptMoveOrder({ orderID }, world) {
    const order = findOrder(world, orderID)
    // Also catches an unknown order, whose receiver is undefined. The giver, though he lists the
    // order too, can't accept it himself.
    if (order?.params.to !== world.login) return refusal(1)
    handOver(order, world)
    return endOrder(order)
  },
} satisfies DomainHandlers
