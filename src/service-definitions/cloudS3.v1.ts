/** The packages `cloud.v1.s3` and `cloud.v1.s3Statistic`. A storage is made, listed, renamed and removed as any cloud service. */
import type { StatisticPeriod } from './cloudRecords'
import { confidential, defineService, get, patch, repeatable, type Empty, type Refusal } from './defineService'
import type { StatsSeries } from './vps.v1'

/**
 * Shared by FTP and SFTP. `enableFtp` sends a boolean, so "BLOCKED" can be read here but not asked
 * for.
 */
export type FtpStatus = 'ENABLED' | 'DISABLED' | 'BLOCKED'

/**
 * `changeCors` takes the list as a whole, so to edit one rule, send the others along with it,
 * under the ids they came with.
 */
export interface CorsRule {
  /** A new rule is sent without one. */
  id?: string
  http_method?: string[]
  access_control_allow_headers?: string[]
  access_control_expose_headers?: string[]
  /** Seconds. */
  cache_ttl?: string
  /** The origin that is admitted, or "*". */
  fqdn?: string
}

export interface S3Storage {
  access_key?: string
  /**
   * Travels inside the storage's record, which is the `s3` part of a `Service`: whoever keeps or
   * logs that record keeps the key too.
   */
  secret_key?: string
  /** The customer's own domain. */
  fqdn?: string
  /** Bytes. */
  quota_used_size?: number | string
  public?: boolean
  ftp?: { host?: string; login?: string; password?: string; port?: number; status?: FtpStatus }
  /**
   * Has no login, password or port of its own, unlike `ftp`.
   */
  sftp?: { host?: string; status?: FtpStatus }
  attached_cdn?: { service_id: string; service_display_name?: string; service_slug?: string }
  cors?: CorsRule[]
}

export interface S3CreateParams {
  public: boolean
  /** Without the customer's prefix. */
  bucket_name: string
}
/**
 * Arrives as `s3_error` of `CreateServiceResponse`, because a storage is ordered through the
 * general call; the later changes answer with `S3Reply` instead.
 */
export type S3CreateCode =
  | '_'
  | 'INSUFFICIENT_FUNDS'
  | 'CONFIGURATION_NOT_FOUND'
  | 'INVALID_DISPLAY_NAME'
  | 'BUCKET_NAME_ALREADY_EXISTS'
  | 'INVALID_BUCKET_NAME'
  | 'BUCKET_LIMIT_REACHED'
  | 'INVALID_DESCRIPTION'
  | 'PROJECT_NOT_FOUND'
  | 'SERVICE_DISABLED'

/**
 * The codes follow the fields of `CorsRule`, but do not tell which rule of the list was refused.
 */
export type ChangeCorsCode =
  | 'INVALID_DOMAIN'
  | 'INVALID_HTTP_METHODS'
  | 'INVALID_CACHE_TTL'
  | 'INVALID_ALLOW_HEADERS'
  | 'INVALID_EXPOSE_HEADERS'
export type ChangeDomainCode =
  | 'DOMAIN_NOT_REGISTERED'
  | 'DOMAIN_INCORRECT_NS'
  | 'NOT_SUBDOMAIN'
  | 'DOMAIN_NOT_FOUND'
  | 'DOMAIN_ALREADY_USED'
/**
 * Merged into the refusal itself, so it is read from `error`, next to the code, and not from the
 * top of the reply.
 */
export interface DomainUse {
  domain_already_used_details?: { service_uuid?: string; service_type?: '_' | 'CLOUD' }
}

export interface BucketPrice {
  /** The slug. */
  name: string
  display_name?: string
  storage_rate?: number
  /** Mebibytes. */
  storage_size?: number
}

type OfService = { service_id: string }
/**
 * The defaults add nothing: `never` vanishes from a union and `unknown` from an intersection, so a
 * plain `S3Reply` is refused with "_" or "SERVICE_DISABLED". With `ChangeDomainCode` the same
 * union grows from two codes to seven.
 */
export type S3Reply<Code extends string = never, Details = unknown> = {
  s3?: S3Storage
  error?: Refusal<'_' | 'SERVICE_DISABLED' | Code> & Details
}

/**
 * The changes answer with the storage's record, so a caller can take the new state from `s3`
 * without another read. Both fields of the reply are optional; look at `error` before relying on
 * `s3`.
 */
export class S3ServiceHttpClient extends defineService('zorun.cloud.v1.s3.S3ServiceHttpClient', {
  getQuota: get<Empty, object>('/v1/cloud/s3/quota', confidential),
  getPrice: get<Empty, { bucket?: BucketPrice[] }>('/v1/cloud/s3/price', confidential),
  /** It stands, with a hyphen, before every new bucket's name. */
  getPrefix: get<Empty, { prefix?: string }>('/v1/cloud/s3/prefix', confidential),
  changeAccessKey: patch<OfService, S3Reply>('/v1/cloud/s3/{service_id}/access-key', repeatable),
  /** Takes the whole list. */
  changeCors: patch<OfService & { cors: CorsRule[] }, S3Reply<ChangeCorsCode>>(
    '/v1/cloud/s3/{service_id}/cors',
    repeatable,
  ),
  /** An empty name unbinds. */
  changeDomain: patch<OfService & { fqdn: string }, S3Reply<ChangeDomainCode, DomainUse>>(
    '/v1/cloud/s3/{service_id}/domain',
    repeatable,
  ),
  changePublic: patch<OfService & { public: boolean }, S3Reply>('/v1/cloud/s3/{service_id}/public', repeatable),
  enableFtp: patch<OfService & { enable: boolean }, S3Reply>('/v1/cloud/s3/{service_id}/enable-ftp', repeatable),
}) {}

/**
 * `service_id` has a place in the statistic paths, while `period` has none and travels beside
 * them.
 */
export type StatisticRequest = OfService & { period: StatisticPeriod }
/**
 * The template yields six keys, from `method_get` to `method_options`. Any of them may be missing,
 * so a chart has to cope with a method that has no series.
 */
export type S3Requests = Partial<
  Record<`method_${'get' | 'post' | 'put' | 'delete' | 'head' | 'options'}`, StatsSeries>
>
export type S3Traffic = { data_rx?: StatsSeries; data_tx?: StatsSeries }
export type S3Quota = { size?: StatsSeries }

/** Sizes are in kibibytes, rates in kibibytes a second. */
export class S3StatisticServiceHttpClient extends defineService(
  'zorun.cloud.v1.s3Statistic.S3StatisticServiceHttpClient',
  {
    getRequest: get<StatisticRequest, S3Requests>('/v1/cloud/s3/{service_id}/statistic/count-request', confidential),
    getTraffic: get<StatisticRequest, S3Traffic>('/v1/cloud/s3/{service_id}/statistic/traffic-usage', confidential),
    getNetwork: get<StatisticRequest, S3Traffic>('/v1/cloud/s3/{service_id}/statistic/network', confidential),
    getQuota: get<StatisticRequest, S3Quota>('/v1/cloud/s3/{service_id}/statistic/quota', confidential),
  },
) {}
