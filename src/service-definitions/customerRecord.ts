/**
 * The account as the older panel describes it. One type for the customer model and for the demo provider. A back end may
 * leave out whatever it has nothing to say about: the model takes an absent flag as open and an absent number as 0.
 */

/** Flags and facts that the panel brings to the customer's attention, by name; an absent one asks for nothing. */
export interface UserNotice {
  /** The user agreement has not been accepted yet. */
  needAcceptEula?: boolean
  needToAcceptOffer?: boolean
  registerPromocode?: unknown
  /** The site profiler's web interface is being installed and its end is to be told. */
  shouldShowTilvoGuiNotice?: boolean
  showTelegramNotificationsModal?: boolean
  mysqlOversize?: { current: number; limit: number; is_punished?: boolean; punish_time?: string }
  /** null: not taken yet. */
  cloud1Ruble2022Promo?: 'activeFirst' | 'active' | (string & {}) | null
  ny2025promo?: { promoLeaderboard?: string }
  [name: string]: unknown
}

export type PlanGroup = 'free' | 'hosting' | 'vip' | 'bitrix' | 'dedicated' | 'dedicatedNoAdmin' | 'cloud' | 'parking'

/** Closed to single accounts, whatever their plan says. */
export type ClosedService =
  | 'antivirus'
  | 'backup'
  | 'document'
  | 'freeCertificates'
  | 'ipManagement'
  | 'partnership'
  | 'services'
  | 'sitemoves'
  | 'terminal'
  | 'vps'

export type Promotion =
  | 'annualDiscount'
  | 'cloudCashback'
  | 'comeback2021'
  | 'comeback2021Enabled'
  | 'giftStore'
  | 'k8sTesting'
  | 'ny2025Cashback'
  | 'ny2026'
  | 'ny2026Banner'

export interface CustomerRecord {
  id: number
  login: string
  /** Time of registration, "yyyy-MM-dd". */
  registerDate: string
  /** False while the account is being made. */
  isRegistrationComplete: boolean
  /** The account is on its way to another server. */
  isMoving: boolean
  /** Deleted data is being restored: sections that need it are closed. */
  isInRecoveryQueue: boolean
  isDeveloper: boolean
  /** The account owns its group: money and documents are its own affair. */
  isMasterLogin: boolean

  fullName: string
  phone: string
  contactEmail: string
  billingEmail: string
  postalAddress: string
  bankName: string
  bik: string
  isOrganization: boolean
  /** "ru", "ua", "kz" … */
  country: string
  /** Whose billing serves the account. */
  billing: 'ru' | 'ua'
  isInfoChangeDisabled: boolean
  isPhoneVerificationNeeded: boolean
  /** Date of the last change, "yyyy-MM-dd". */
  passwordUpdateDate: string

  /** The address from which the panel is used. */
  clientIp: string
  /** The address at which the account's sites answer. */
  userIp: string
  serverName: string
  accountHost: string

  plan: {
    name: string
    group: PlanGroup
    /** null: no limit. */
    sites: number | null
    ftp: number | null
    mysql: number | null
    /** Megabytes; null: no limit. */
    quota: number | null
    mailQuota: number | null
    files: number
    mysqlQuota: number
    /** Daily load that the plan allows. */
    cp: number
    mysqlCp: number
  }
  /** What is in use; sizes in megabytes. */
  usage: {
    sites: number
    ftp: number
    mysql: number
    mysqlSize: number
    mailSize: number
    quotaSize: number
    quotaFiles: number
    domains: number
    dedicatedIps: number
  }
  /** A cloud server has been created before, even if none is left. */
  hasCreatedServer: boolean
  /** Limits of the cloud services, by name. */
  cloudLimits?: Record<string, number>

  /** Absent: the account works. */
  blocked?: 'money' | 'manual' | null
  freeDays: number
  payDays: number
  /** When the account was blocked or will be at its present rates, "dd.MM.yyyy". */
  blockDate: string
  /** All services together, roubles a day. */
  dailyRate: number
  hasPayOffer: boolean
  isHourlyBilling: boolean
  promisedPay?: { min_pay: number; max_pay: number; step_pay: number }

  /** Domains that the plan gives away, by zone; "radix" stands for `radixZones`. */
  bonusDomains: Record<string, number>
  radixZones: string[]
  /** "customText": the offer names the plans that it comes with. */
  radixOffer?: boolean | 'customText'

  isSshAvailable: boolean
  isSshEnabled: boolean
  isPhpRedisSession: boolean
  /** Domains for which HTTP/2 can't be switched. */
  domainsWithoutHttp2?: string[]

  closedServices: ClosedService[]
  /** What the main page warns about. */
  warnings: {
    domainMove?: boolean
    nginxRestrictions?: boolean
    mailBlocked?: boolean
    smtpBlocked?: boolean
    crontabRestriction?: boolean
    virus?: boolean
    phpSessionBlocked?: boolean
    /** A domain waits for its registrant to prove who he is. */
    domainEsia?: boolean
  }
  siteAnalyzer?: { url: string; domainId: number; pageId: number; analysisId: number }
  /** The site profiler's own site. */
  profilerGui?: { link: string; fqdn: string; documentRoot: string }
  /** What the account takes part in. */
  promotions: Promotion[]

  userNotice: UserNotice
  browserNotifySetting: { mode: 'ask' | 'disabled'; sound: boolean }

  /** Left out by the customer store: the balance has a service of its own. */
  balance?: number
  blockedBalance?: number
}
