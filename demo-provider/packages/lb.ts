/** Load balancers. */
import { BalancerServiceHttpClient, type Balancer } from '@/service-definitions/lb.v1'
import { startsWithCloud } from '../cloud/account'
import { listOf, ownFields } from '../cloud/listLanguage'
import { implement } from '../server/implement'
import { worldState } from '../server/world'

const balancers = worldState((world): Balancer[] => {
  const ip_address: Balancer['ip_address'] = [
    { address: '198.51.100.50', type: 'IPV4_PUBLIC' },
    { address: '10.16.15.250', type: 'IPV4_PRIVATE' },
  ]
  return startsWithCloud(world) ? [{ id: crypto.randomUUID(), name: 'shop-front', region: 'ru1', ip_address }] : []
})

export default implement(BalancerServiceHttpClient, {
  getBalancerList(request, world, call) {
    const { items, total } = listOf(balancers(world), request, ownFields('id', 'name', 'region'), call)
    return { data: { balancer: items, total } }
  },
})
