/** The packages `cloud.v1.cdn` and `cloud.v1.cdnStatistic`. A resource is made, listed, renamed and removed as any cloud service. */
import type { ChangeDomainCode, DomainUse, StatisticRequest } from './cloudS3.v1'
import { asRead, confidential, defineService, get, post, repeatable, type Empty, type Refusal } from './defineService'
import type { StatsSeries } from './vps.v1'

export const staleTypes = [
  'HTTP_403',
  'HTTP_404',
  'HTTP_429',
  'HTTP_500',
  'HTTP_502',
  'HTTP_503',
  'HTTP_504',
  'INVALID_HEADER',
  'TIMEOUT',
  'CACHE_UPDATING',
] as const
export type StaleType = (typeof staleTypes)[number]
export type HttpMethod = 'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE' | 'OPTIONS'

export interface ResponseHeader {
  name: string
  value: string[]
  always?: boolean
}

/** Always sent whole. Mind the flags: some are named `enable`, some `enabled`. Times are in seconds. */
export interface Settings {
  caching_time: number
  follow_origin_redirect: { enable: boolean }
  caching_time_browser: { enable: boolean; time: number }
  ignore_cookie: boolean
  ignore_query_string: boolean
  stale: { enable: boolean; type: StaleType[] }
  redirect_http_to_https: boolean
  /** Only the support changes it. */
  is_allowed_http_methods_locked: boolean
  tokenized_url_secure_key: { enable: boolean; key?: string; include_ip: boolean }
  allowed_http_methods: { enable: boolean; http_method: HttpMethod[] }
  http3_enabled: boolean
  gzip_compression: { enable: boolean }
  content_slice: boolean
  static_request_headers: { enabled: boolean; value: Record<string, string> }
  cors: { enabled: boolean; value: string[]; always?: boolean }
  static_response_headers: { enable: boolean; header: ResponseHeader[] }
  response_headers_hiding_policy: { enabled: boolean; header: string[] }
}
/** The back end may leave out anything. */
export type ReceivedSettings = { [Name in keyof Settings]?: Partial<Settings[Name]> }

export interface ResourceDomain {
  domain: string
  status?: '_' | 'CONFIGURING' | 'WORKING' | 'WORKING_NO_SSL'
  /** The resource's own name: never offered or sent as one of the customer's. */
  is_technical?: boolean
}

export type SourceServiceType = 'DOMAIN' | 'S3' | 'VPS'
export interface SourceParams {
  /** A domain, a bucket's host or, for "VPS", an IPv4 address. */
  domain: string
  source_service_id?: string
  source_service_type: SourceServiceType
  source_protocol: 'HTTPS' | 'HTTP'
}
export interface SourceDomain extends Partial<SourceParams> {
  source_service_slug?: string
  source_service_display_name?: string
}

export interface CdnResource {
  settings?: ReceivedSettings
  resource_domain?: ResourceDomain[]
  source_domain?: SourceDomain
}

export interface DomainError extends DomainUse {
  code: '_' | 'INTERNAL_ERROR' | ChangeDomainCode | 'DOMAIN_INVALID' | 'DOMAIN_NOT_RESOLVED'
  domain?: string
}

export interface CdnCreateParams {
  resource_domain: string[]
  source_domain: SourceParams
}
export type CdnCreateCode =
  | '_'
  | 'INSUFFICIENT_FUNDS'
  | 'CONFIGURATION_NOT_FOUND'
  | 'INVALID_DISPLAY_NAME'
  | 'CDN_NAME_ALREADY_EXISTS'
  | 'INVALID_CDN_NAME'
  | 'DOMAIN_LIMIT'
  | 'INVALID_DESCRIPTION'
  | 'INTERNAL_ERROR'
  | 'SERVICE_DISABLED'
  | 'SOURCE_INVALID_IP'
  | 'PROJECT_NOT_FOUND'
  | 'INVALID_SOURCE_SERVICE_ID'
export interface CdnCreateError {
  domain_error?: DomainError[]
  error?: Refusal<CdnCreateCode> & { insufficient_funds_details?: { needed_balance?: number } }
}

/** Money is roubles a day. */
export interface CdnPrices {
  required_topup_amount?: number
  /** `traffic_amount`: mebibytes. */
  cdn?: { cdn_service_id?: string; display_name?: string; traffic_amount?: number | string; traffic_rate?: number }[]
  /** Requests are billed for all resources together. */
  request_cost?: number
  free_request_count?: number | string
  billable_request_count?: number | string
}

type OfService = { service_id: string }
type Refused<Code extends string> = { error?: Refusal<'_' | 'INTERNAL_ERROR' | 'SERVICE_DISABLED' | Code> }
export type CdnReply<Code extends string = never> = { cdn?: CdnResource } & Refused<Code>

export class CdnServiceHttpClient extends defineService('zorun.cloud.v1.cdn.CdnServiceHttpClient', {
  /** Takes all of the customer's names under which the resource shall deliver. */
  changeResourceDomains: post<
    OfService & { domain: string[] },
    {
      resource_domain?: { resource_domain?: ResourceDomain[] }
      domain_errors?: { domain_error?: DomainError[] }
    } & Refused<'DOMAIN_LIMIT'>
  >('/v1/cloud/cdn/{service_id}/resource-domains', repeatable),
  changeSetting: post<OfService & { settings: Settings }, CdnReply<'INVALID_OPTION'>>(
    '/v1/cloud/cdn/{service_id}/setting',
    repeatable,
  ),
  /** A change, although it travels as GET. */
  purgeAllCache: get<OfService, CdnReply<'TOO_MANY_REQUESTS'>>('/v1/cloud/cdn/{service_id}/purge-all-cache', {
    defaults: { clientCacheable: false, share: false, retry: false, invalidateCache: true },
  }),
  purgeCacheByPaths: post<OfService & { path: string[] }, CdnReply>('/v1/cloud/cdn/{service_id}/purge-cache-by-paths'),
  preloadCacheByPaths: post<OfService & { path: string[] }, CdnReply>(
    '/v1/cloud/cdn/{service_id}/preload-cache-by-paths',
  ),
  getPrice: get<Empty, CdnPrices>('/v1/cloud/cdn/price', confidential),
  getSourceDomains: get<Empty, object>('/v1/cloud/cdn/source-domains', confidential),
  getIso3166Countries: get<Empty, object>('/v1/cloud/cdn/iso3166-countries', confidential),
  getIso3166Regions: post<Empty, object>('/v1/cloud/cdn/iso3166-regions', asRead),
}) {}

export type CdnRequests = Partial<Record<`code_${2 | 3 | 4 | 5}xx`, StatsSeries>>
export type CdnTraffic = { data_tx?: StatsSeries }

/** Sizes are in kibibytes, rates in kibibytes a second. */
export class CdnStatisticServiceHttpClient extends defineService(
  'zorun.cloud.v1.cdnStatistic.CdnStatisticServiceHttpClient',
  {
    getRequest: get<StatisticRequest, CdnRequests>('/v1/cloud/cdn/{service_id}/statistic/count-request', confidential),
    getTraffic: get<StatisticRequest, CdnTraffic>('/v1/cloud/cdn/{service_id}/statistic/traffic-usage', confidential),
    getNetwork: get<StatisticRequest, CdnTraffic>('/v1/cloud/cdn/{service_id}/statistic/network', confidential),
  },
) {}
