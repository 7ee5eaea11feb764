/** The plan and its options, in the services section of the older panel. */
import { aboutMoney, asRead, defineService, panel } from './defineService'

export interface LegacyPlanOption {
  /** "plan_multi_dom": sites, "plan_quota": disk space … */
  type: string
  name?: string
  unit?: string
  total_value?: number
  /** Of the total: what the plan includes, and what the customer has added. */
  plan_value?: number
  cust_options_value?: number
  bonus_value?: number
  /** The product of both is what one added step brings. */
  count?: number
  step?: number
  /** How many steps can be added. */
  max_qty?: number
  locked?: boolean
  /** The provider has made terms for this customer alone. */
  has_custom_options?: boolean
  /** Under this id a change of the option is ordered; without one it can't be changed. */
  fast_add_adoption_id?: number
}
/** A service that is billed beside the plan. */
export interface NonPlanOption {
  /** Here and in `owner`: a `ServiceOptionType`. */
  type?: string
  name?: string
  owner?: { id?: string; type?: string }
  /** Roubles a day. */
  total_rate?: number
  is_hourly?: boolean
  total_hourly_rate?: number | string
  is_daily?: boolean
  /** Of a licence: 0 when it is billed by the day. */
  period?: number
  date_order?: string
}
export interface ExtraPlanOption {
  id: number
  type?: string
  /** Roubles a day. */
  total_rate?: number
}
export interface LegacyPlan {
  id: number
  name?: string
  is_current_plan?: boolean
  options?: Record<string, LegacyPlanOption | undefined>
  non_plan_options?: NonPlanOption[]
  extra_options?: ExtraPlanOption[]
}
export interface CurrentServicesInfo {
  availablePlans?: LegacyPlan[]
  is_vip?: boolean
  is_bitrix?: boolean
  switch_scheduled?: { plan?: string }
  promo?: boolean
}
/** Ordered changes of a plan, by option type and adoption id; a negative number of steps reduces the option. */
export interface PlanOptionsChange {
  fast_options?: Record<string, Record<string, number>>
  extra_options?: Record<string, Record<string, 1>>
  start_at_night?: boolean
}
export interface PlanRates {
  total_rate_day?: number
  total_rate_month?: number
  total_rate_year?: number
}
export interface PlanCalculation {
  options?: Record<string, LegacyPlanOption>
  /** What the change costs at once. */
  to_charge?: number
  free_days?: number
  /** By `PlanPaymentPeriod`. */
  discount_rates?: PlanRates[]
}
/** A plan with changes to it: what is priced, and then ordered. */
export interface PlanRequest {
  plan_id: number
  options?: PlanOptionsChange
}
/** What one option's total is made of; rates are roubles a day. */
export interface PlanOptionInfo {
  name?: string
  unit?: string
  total_value?: number
  total_rate?: number
  plan_options?: { total_value?: number }[]
  cust_options?: { is_custom?: boolean; total_value?: number; rate?: number; total_rate?: number }[]
}
export type PlanOptionInfoRequest = PlanRequest & { for_change: true; type: string }

const read = asRead.defaults
const readPrices = { ...read, ...aboutMoney.defaults }

export class LegacyServicesClient extends defineService('legacy.LegacyServicesClient', {
  getCurrentInfo: panel<{ showTimeline: boolean }, CurrentServicesInfo>('services', 'get_current_info', readPrices),
  calculatePlanOptions: panel<PlanRequest & { showTimeline: 0 | 1 }, PlanCalculation>(
    'services',
    'calculate_plan_options',
    read,
  ),
  getPlansInfo: panel<{ group: (typeof LegacyPlanGroup)[keyof typeof LegacyPlanGroup] }, LegacyPlan[]>(
    'services',
    'get_plans_info',
    read,
  ),
  getPlanOptions: panel<object, unknown>('services', 'get_plan_options', read),
  getPlanOptionInfo: panel<PlanOptionInfoRequest, PlanOptionInfo>('services', 'get_plan_option_info', readPrices),
  /** Refuses with one of `CommitPlanErrorCode`. */
  commitPlan: panel<PlanRequest, object>('services', 'commit_plan'),
  /** Refuses with one of `CancelSwitchErrorCode`. */
  cancelSwitch: panel<object, object>('services', 'cancel_switch'),
}) {}

export const LegacyPlanGroup = { Vip: 'vip_host', Bitrix: 'bitrix_host' } as const

export const PlanPaymentPeriod = { Month: 0, Year: 1, Day: 2 } as const
export type PlanPaymentPeriod = (typeof PlanPaymentPeriod)[keyof typeof PlanPaymentPeriod]

export const CommitPlanErrorCode = {
  STARTED: 10,
  PLANNED: 11,
  CHANGE_IS_NOT_ALLOWED: 13,
  PLAN_IS_NOT_ALLOWED: 14,
  NEED_SUPPORT: 15,
  PERSONAL_PLAN: 6035011,
  INSUFFICIENT_FUNDS: 12003,
} as const

export const CancelSwitchErrorCode = {
  ALREADY_PROCESSING: 10,
  ALREADY_SCHEDULED: 11,
  CANNOT_CANCEL: 12,
  NOT_BILLING_MASTER: 13,
  INVALID_TARGET_TYPE: 14,
  MOVING_DISABLED: 15,
} as const

export const ServiceOptionType = {
  Ssl: 'ssl',
  SslCount: 'ssl_count',
  VpsIp: 'vps-ip',
  Ip: 'ip',
  SmsAuth: 'sms_auth',
  CloudService: 'cloud_service',
  CloudMysql: 'cloud-mysql',
  CloudPostgresql: 'cloud-postgresql',
  CloudS3: 'cloud-s3',
  CloudCdn: 'cloud-cdn',
  Vps: 'vps',
  VpsSnapshot: 'vps_snapshot',
  BackupOnDemand: 'backup_on_demand',
  Memcache: 'microservice_memcache',
  Redis: 'microservice_redis',
  Sitemap: 'sitemap',
  SiteAnalyzer: 'site-analyzer',
  RankTracker: 'rank-tracker',
  Tarantool: 'microservice_tarantool',
  Sphinx: 'microservice_sphinx',
  SiteUnlimited: 'site_unlimited',
  EmailAuth: 'email_auth',
  VoipWidget: 'voip_widget',
  SoftwareLicense: 'software_license',
  EmergencySms: 'emergency_sms',
  TotpAuth: 'totp_auth',
  VpsImage: 'vps_image',
  Cluster: 'cluster',
  NetworkDrive: 'network-drive',
  LoadBalancer: 'load-balancer',
  ContainerRegistry: 'container-registry',
} as const
