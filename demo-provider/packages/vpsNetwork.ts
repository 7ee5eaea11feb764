/** Public addresses and private networks of servers. */
import { NetworkServiceHttpClient } from '@/service-definitions/vps.v1'
import { canAfford, isBlocked, removeFrom } from '../cloud/account'
import { findNetwork, newAddress, newNetwork, privateNetworks, spareAddresses } from '../cloud/addresses'
import { listOf, ownFields } from '../cloud/listLanguage'
import { announceServer } from '../cloud/serverJobs'
import {
  addressesInUse,
  addressLimit,
  addressPrice,
  findSpare,
  freePrivateAddress,
  giveAddress,
  holderOf,
  publicAddresses,
  refuseAddressRemoval,
  takeAddress,
} from '../cloud/serverNetwork'
import { hasSilentAgent, serverOr404, servers } from '../cloud/servers'
import { implement, refuse } from '../server/implement'

export default implement(NetworkServiceHttpClient, {
  // The private networks are returned whole, while the public addresses pass through listOf with
  // the request, by server and region.
  getNetworkInfo: (request, world, call) => ({
    private_network: privateNetworks(world),
    additional_ip: listOf(publicAddresses(world), request, ownFields('vps_id', 'region'), call).items,
  }),
  // Refusals travel inside the reply as error_v2, unlike removeIpAddress, which uses refuse. The
  // checks come before newAddress, so a refused order takes no address.
  orderIpAddress({ id, address_family }, world, call) {
    const server = serverOr404(world, id, call)
    const isIpv6 = address_family === 'IP_V6'
    if (isBlocked(world)) return { error_v2: { code: 'CUSTOMER_BLOCKED' } }
    if (isIpv6 && server.region !== 'ru1') return { error_v2: { code: 'IP_V6_UNAVAILABLE' } }
    // With a limit of 10, an order passes at 9 addresses in use and is refused at 10.
    if (addressesInUse(world) >= addressLimit(world)) return { error_v2: { code: 'CUSTOMER_IP_LIMIT_REACHED' } }
    // The balance is checked for IPv4 alone; an IPv6 order skips it.
    if (!isIpv6 && !canAfford(world, addressPrice)) return { error_v2: { code: 'INSUFFICIENT_FUNDS' } }
    const ip = newAddress(world, address_family)
    giveAddress(world, server, ip)
    announceServer(world, server)
    // By now the server has the address and keeps it. The error tells that the system on the
    // server did not take it over, and names the address in its message.
    if (hasSilentAgent(server)) return { error_v2: { code: 'GUEST_OS_ADD_IP_ADDRESS_FAILED', message: ip } }
    return { additional_ip: { ip, vps_id: id, region: server.region } }
  },
  removeIpAddress({ ip_address }, world, call) {
    const server = holderOf(world, ip_address)
    if (!server) {
      // An address that no server holds is looked for among the spare ones and dropped from there;
      // if it is not there either, the answer is 404.
      removeFrom(spareAddresses(world), findSpare(world, ip_address) ?? call.fail(404))
      return { ip_address }
    }
    const code = refuseAddressRemoval(server, ip_address)
    if (code) return refuse(code)
    takeAddress(server, ip_address)
    announceServer(world, server)
    // As with an order, the change is already made and announced when a silent agent turns the
    // answer into an error.
    return hasSilentAgent(server) ? refuse('GUEST_OS_REMOVE_IP_ADDRESS_FAILED') : { ip_address }
  },
  createPrivateNetwork({ region }, world) {
    const all = privateNetworks(world)
    // One private network for a region is the limit.
    if (all.some((network) => network.region === region)) return refuse('LIMIT_REACHED')
    // The count is read before the push, so the first network gets 0 and the second 1.
    const network = newNetwork(region, all.length)
    all.push(network)
    return { network }
  },
  suggestPrivateAddress: ({ network_id }, world, call) => ({
    ip: freePrivateAddress(world, findNetwork(world, network_id) ?? call.fail(404)),
  }),
  removePrivateNetwork({ network_id }, world, call) {
    const network = findNetwork(world, network_id) ?? call.fail(404)
    // Networks are compared as objects, so a server's entry must point at the very object from the
    // list, or a network in use could be removed.
    const isInUse = servers(world).some((server) => server.private_network?.some((own) => own.network === network))
    if (isInUse) return refuse('NETWORK_IN_USE')
    removeFrom(privateNetworks(world), network)
    return {}
  },
})
