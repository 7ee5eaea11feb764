/** The balancers' addresses stand here, because the list of addresses links to them and must not import that section. */
import type { Balancer } from '@/service-definitions/lb.v1'

export const balancerListPath = '/cloud/lb/list'
export const balancerPath = ({ id }: Pick<Balancer, 'id'>) => `${balancerListPath}/${encodeURIComponent(id)}`
