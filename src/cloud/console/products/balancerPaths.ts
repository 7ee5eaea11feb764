/** Of the balancers' own pages and of the list of addresses, which leads there: neither section needs the other for it. */
import type { Balancer } from '@/service-definitions/lb.v1'

export const balancerListPath = '/cloud/lb/list'
export const balancerPath = ({ id }: Pick<Balancer, 'id'>) => `${balancerListPath}/${encodeURIComponent(id)}`
