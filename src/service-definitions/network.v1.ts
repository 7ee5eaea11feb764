import { defineService, del, get, patch, post, repeatable, type Empty } from './defineService'

/** A dedicated address of the hosting account. */
export interface Ip {
  address?: string
  /** The domains that answer at it. */
  domain_ids?: (number | string)[]
  /** The sites that send their requests from it. */
  site_ids?: (number | string)[]
  auto_renew?: boolean
  /** All sites send from it. */
  is_global_outgoing_ip?: boolean
}
export interface AddIpRequest {
  domain_ids?: string[]
  site_ids?: string[]
  is_email_transport: boolean
  is_global_outgoing_ip: boolean
}
export type IpErrorCode = 'INTERNAL_ERROR' | 'MONEY_NOT_ENOUGH' | 'NOT_PERMITTED' | 'RESOURCES_DEPLETED'

/** In this package `error` is the code itself. */
export class IpServiceHttpClient extends defineService('zorun.network.v1.ip.IpServiceHttpClient', {
  getList: get<Empty, { ip?: Ip[] }>('/v1/network/ip'),
  add: post<AddIpRequest, { error?: IpErrorCode }>('/v1/network/ip'),
  setAutoRenew: patch<{ ip: string; state: boolean }, { new_state?: boolean; error?: 'INTERNAL_ERROR' }>(
    '/v1/network/ip/renew',
    repeatable,
  ),
  delete: del<{ ip: string }, { error?: 'INTERNAL_ERROR' }>('/v1/network/ip/{ip}'),
}) {}
