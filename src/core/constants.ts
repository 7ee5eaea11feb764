/** Values, limits and enumerations that more than one section uses. */
import { settings } from '@/config'

/** Fixed settings: cookie names, service keys and base addresses. */
export const appConstants = {
  S3_URI: settings.S3_URI,
  /** The cookie that holds the session token. */
  JWT_COOKIE_KEY: '--zorun--auth-token',
  CLOUDPAYMENTS_KEY: settings.CLOUDPAYMENTS_KEY,
  DADATA_API_KEY: settings.DADATA_API_KEY,
  STATIC_FILES_HOST: settings.STATIC_FILES_HOST,
  APP_CLIENT_IMG_PROXY_BASE_URL: settings.APP_CLIENT_IMG_PROXY_BASE_URL,
  APP_CLIENT_ICONS_BASE_URL: settings.APP_CLIENT_ICONS_BASE_URL,
  APP_CLIENT_STATIC_BASE_URL: settings.APP_CLIENT_STATIC_BASE_URL,
  FIREBASE_CONFIG: settings.FIREBASE_CONFIG,
} as const

/** The customer's choice: "auto", "light" or "dark". */
export const COLOR_SCHEME_COOKIE = '--zorun-color-scheme'

/** The most that a customer may type as an amount of money. */
export const MAX_AMOUNT = 999_999
/** A plan option with this value is unlimited. */
export const MAX_INT32 = 2_147_483_647

export const CLOUD_REGION = 'ru1'
/** Behind a bucket's name: the bucket's host. */
export const S3_HOST_SUFFIX = `.s3.${CLOUD_REGION}.storage.${settings.s3Domain}`

/** Categories of the marketplace catalogue that stand for no category of its own. */
export const ALL_ITEMS_ID = '_all'
export const PINNED_ITEMS_ID = '_pinned'

export enum ListViewMode {
  Table = 'table',
  Cards = 'cards',
}

/** Periods of the server charts. */
export enum TimePeriod {
  Hour,
  Day,
  Week,
  Month,
  Year,
}

/** Why a payment amount is refused. */
export enum PaymentAmountError {
  MinAmount,
  MaxAmount,
  External,
  /** No whole number. */
  Format,
}

export enum CloudServiceKind {
  Mysql,
  Postgresql,
  S3,
  Cdn,
  NetworkDrive,
}

/** Type of a managed database's parameter. */
export enum DbParameterType {
  Integer = 'Integer',
  Float = 'Float',
  String = 'String',
  Enum = 'Enum',
  Set = 'Set',
}

export enum PhoneVerificationMode {
  None = 'none',
  AddPhone = 'addPhone',
  ChangePhone = 'changePhone',
}

export enum MonitoringMetric {
  CPU = 'CPU',
  BANDWIDTH_INBOUND_PRIVATE = 'BANDWIDTH_INBOUND_PRIVATE',
  BANDWIDTH_OUTBOUND_PRIVATE = 'BANDWIDTH_OUTBOUND_PRIVATE',
  BANDWIDTH_INBOUND = 'BANDWIDTH_INBOUND',
  BANDWIDTH_OUTBOUND = 'BANDWIDTH_OUTBOUND',
  DISK_READ = 'DISK_READ',
  DISK_WRITE = 'DISK_WRITE',
  MEMORY_UTILIZATION = 'MEMORY_UTILIZATION',
  DISK_UTILIZATION = 'DISK_UTILIZATION',
  DISK_SPACE_AVAILABLE = 'DISK_SPACE_AVAILABLE',
  LA_1 = 'LA_1',
  LA_5 = 'LA_5',
  LA_15 = 'LA_15',
}

/** Shown behind a metric's value; load averages have no unit. */
export const monitoringMetricUnits: Record<MonitoringMetric, string> = {
  CPU: '%',
  BANDWIDTH_INBOUND_PRIVATE: 'Mbps',
  BANDWIDTH_OUTBOUND_PRIVATE: 'Mbps',
  BANDWIDTH_INBOUND: 'Mbps',
  BANDWIDTH_OUTBOUND: 'Mbps',
  DISK_READ: 'MB/s',
  DISK_WRITE: 'MB/s',
  MEMORY_UTILIZATION: '%',
  DISK_UTILIZATION: '%',
  DISK_SPACE_AVAILABLE: 'GB',
  LA_1: '',
  LA_5: '',
  LA_15: '',
}

export enum MonitoringComparison {
  GREATER = 'GREATER',
  LESSER = 'LESSER',
}

/** How many minutes a condition must hold before an alert. */
export enum MonitoringRuleDuration {
  MIN_5 = 'MIN_5',
  MIN_10 = 'MIN_10',
  MIN_30 = 'MIN_30',
  MIN_60 = 'MIN_60',
}

/** How a second-factor code reaches the customer. */
export enum TwoFactorSendType {
  Sms,
  Email,
  Totp,
}

/** Where a recovery code is sent. */
export enum ContactCodeType {
  Sms = 'sms',
  Email = 'email',
}

/** The back end's numbers of the certificates on sale. */
export enum SslProductType {
  LetsEncrypt = 0,
  AlphaSSL = 94,
  AlphaSSLWildcard = 95,
  DVSSL = 96,
  OVSSL = 97,
  EVSSL = 98,
}

export enum SslOrderAlert {
  MaxASCIIFqdnLength,
  NotRegistered,
  CantAddDomainForWle,
  Success,
  Process,
}

/** A free certificate for one name or for all subdomains. */
export enum LeInstallType {
  Common = 'le-install-type-common',
  Wildcard = 'le-install-type-wildcard',
}

export enum ContactSubscriptionType {
  SmsNotification,
  EmailMarketingNotification,
}

/** How a dialog that switches on something paid has ended. */
export enum PaidSwitchResult {
  NotEnoughMoney,
  Success,
}

export const dayMs = 86_400_000
