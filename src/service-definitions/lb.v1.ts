import { defineService, get, type Refusal } from './defineService'
import type { ListRequest } from './vpsRecords'

export interface IpAddress {
  address: string
  type?: 'IPV4_PUBLIC' | 'IPV4_PRIVATE'
}
export interface Balancer {
  id: string
  name?: string
  region?: string
  ip_address?: IpAddress[]
}

export class BalancerServiceHttpClient extends defineService('zorun.lb.v1.balancer.BalancerServiceHttpClient', {
  getBalancerList: get<
    ListRequest,
    {
      data?: { balancer?: Balancer[]; total?: number }
      error?: Refusal<'INTERNAL_ERROR' | 'INVALID_FILTER' | 'INVALID_SORT'>
    }
  >('/v1/lb/balancer'),
}) {}
