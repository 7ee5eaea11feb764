import { balancerListPath } from '@/cloud/console'
import type { Balancer } from '@/service-definitions/lb.v1'
import { isManaged } from '../model/balancer'

/** A path; true for the page before, whose path is `previous`; false for no way back. */
export function backFromBalancer(balancer: Balancer, previous: string) {
  if (previous.startsWith(`${balancerListPath}/`)) return balancerListPath
  const isFromList = previous.startsWith(balancerListPath) || /^\/cloud\/k8s\/list\/[^/]+\/balancers/.test(previous)
  return isManaged(balancer) && !isFromList ? balancerListPath : previous !== ''
}
