/** Dedicated addresses: the order, and what is bound to them. */
import { IpServiceHttpClient } from '@/service-definitions/network.v1'
import { NetworkServiceHttpClient } from '@/service-definitions/siteProtected.v1'
import { charge, customer } from '../account/customer'
import { bind, dedicatedIps, newIp } from '../account/dedicatedIps'
import { dedicatedIpPrice, findDomain } from '../account/hosting'
import { implement, type Call } from '../server/implement'
import type { World } from '../server/world'

/**
 * A miss goes to call.fail with 404, so the handlers use the result as an address that exists. It
 * is the very object in the list, which is why setAutoRenew can write to it.
 */
const known = (world: World, address: string, call: Call) =>
  dedicatedIps(world).list.find((ip) => ip.address === address) ?? call.fail(404, { message: 'No such address' })

const addresses = implement(IpServiceHttpClient, {
  getList: (_, world) => ({
    ip: dedicatedIps(world).list.map(({ address, domainIds, siteIds, isRenewed }) => ({
      address,
      domain_ids: domainIds,
      site_ids: siteIds,
      auto_renew: isRenewed,
      is_global_outgoing_ip: address === dedicatedIps(world).globalOutgoing,
    })),
  }),
  // Plan, stock and money are checked in this order before the list changes, so an empty stock
  // uses up neither a free address nor a payment.
  add({ domain_ids, site_ids, is_global_outgoing_ip }, world) {
    const own = dedicatedIps(world)
    if (customer(world).plan.group === 'free') return { error: 'NOT_PERMITTED' }
    if (!own.unused.length) return { error: 'RESOURCES_DEPLETED' }
    // Free addresses go first. With one left, this call lowers the count to 0 and the next is
    // charged dedicatedIpPrice.
    if (own.free) own.free--
    else if (!charge(world, dedicatedIpPrice)) return { error: 'MONEY_NOT_ENOUGH' }
    const ip = newIp(own.unused.shift()!)
    own.list.push(ip)
    bind(own.list, ip, 'domainIds', domain_ids)
    bind(own.list, ip, 'siteIds', site_ids)
    if (is_global_outgoing_ip) own.globalOutgoing = ip.address
    return {}
  },
  setAutoRenew({ ip, state }, world, call) {
    known(world, ip, call).isRenewed = state
    return { new_state: state }
  },
  delete({ ip }, world, call) {
    const { list } = dedicatedIps(world)
    // An unknown address has to fail here: indexOf would give -1, and splice would then remove the
    // last address.
    list.splice(list.indexOf(known(world, ip, call)), 1)
    return {}
  },
})

const bindings = implement(NetworkServiceHttpClient, {
  getReservationInfo: (_, world) => ({ free: dedicatedIps(world).free, price: dedicatedIpPrice }),
  updateDomainIp({ ip, domain_id }, world, call) {
    // One unknown domain refuses the whole call before bind, so no part of the list is applied.
    if (!domain_id.every((id) => findDomain(world, id))) return { error: { code: 'DOMAIN_NOT_ALLOWED' } }
    bind(dedicatedIps(world).list, known(world, ip, call), 'domainIds', domain_id)
    return { success: true }
  },
  updateOutgoingIpSites({ ip, site_id }, world, call) {
    bind(dedicatedIps(world).list, known(world, ip, call), 'siteIds', site_id)
    return {}
  },
  updateGlobalOutgoingIp({ ip }, world, call) {
    // getList works out its flag by comparing with this one field, so the previous address needs
    // no clearing.
    dedicatedIps(world).globalOutgoing = known(world, ip, call).address
    return {}
  },
  deleteGlobalOutgoingIp(_, world) {
    dedicatedIps(world).globalOutgoing = ''
    return {}
  },
})

export default [...addresses, ...bindings]
