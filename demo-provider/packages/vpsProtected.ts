/*
 * Answers what addresses and archived servers cost, how many public addresses the account may have
 * and has, and moves a server in the display order. The prices are the same for all worlds, while
 * limits and servers are read from the world of the call. Address prices are worked out once, when
 * the module loads.
 */
import { NetworkServiceHttpClient, VpsServiceHttpClient } from '@/service-definitions/vpsProtected.v1'
import { pricesOf } from '../cloud/account'
import { move } from '../cloud/ranks'
import { announceServer } from '../cloud/serverJobs'
import { addressesInUse, addressLimit, addressPrice } from '../cloud/serverNetwork'
import { serverOr404 } from '../cloud/servers'
import { archivePrices, regions } from '../cloud/tariffs'
import { implement } from '../server/implement'

const address = pricesOf(addressPrice)
const addressPrices = {
  price_ipv4_per_hour: address.price_hour,
  price_ipv4_per_day: address.price_day,
  price_ipv4_per_month: address.price_month,
}

export default [
  ...implement(NetworkServiceHttpClient, {
    // The limit and the number in use share one list and differ just in their type.
    getLimits: (_, world) => ({
      limits: [
        { type: 'CUSTOMER_LIMIT_TYPE_PUBLIC_IP_ADDRESS', limit: addressLimit(world) },
        { type: 'CUSTOMER_USED_PUBLIC_ADDRESS', limit: addressesInUse(world) },
      ],
    }),
    // Gives an object keyed by region id, in which all regions point at the same prices.
    getNetworkPricing: () => ({ pricing: Object.fromEntries(regions.map(({ id }) => [id, addressPrices])) }),
  }),
  ...implement(VpsServiceHttpClient, {
    // One region has no price.
    getArchivedVpsPricing: () => ({ pricing: { ru1: archivePrices, kz1: archivePrices } }),
    updateVpsDisplayRank(request, world, call) {
      const server = serverOr404(world, request.vps_id, call)
      // The server is moved before it is announced, so that the announcement carries its new
      // place.
      const reply = move(server, request)
      announceServer(world, server)
      return reply
    },
  }),
]
