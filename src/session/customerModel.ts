import { toValue, type MaybeRefOrGetter } from 'vue'
import type { ClosedService, CustomerRecord, PlanGroup, Promotion } from '@/service-definitions/customerRecord'
import { isSectionForbidden } from './forbiddenSections'

/** As it arrives: a back end leaves out what it has nothing to say about. */
type Received<T> = { [K in keyof T]?: T[K] extends unknown[] ? T[K] : T[K] extends object ? Received<T[K]> : T[K] }
export type ReceivedCustomer = Received<CustomerRecord>

/** An account that waits for its restoration has none of its data yet. */
const sectionsOfData = 'fm ftp sites mysql cms crontab backup mail log info cloudservices'.split(' ')
/** Russia and the neighbouring countries that get the same offers, see `isSNG`. */
const commonwealth = ['ru', 'by', 'kz', 'am', 'az', 'kg', 'md', 'tj', 'tm', 'uz']
/** From this share of the plan's mail space on the customer is warned. */
const mailWarningShare = 0.9

/**
 * What the panel asks about an account. Over a reactive record the answers follow it. Without a record there are no facts:
 * ids are 0, texts empty, predicates false. In a record, what is left out closes nothing.
 */
export class CustomerModel {
  private readonly source: MaybeRefOrGetter<ReceivedCustomer | undefined>
  constructor(source: MaybeRefOrGetter<ReceivedCustomer | undefined>) {
    this.source = source
  }
  private get record() {
    return toValue(this.source)
  }
  private get isLoaded() {
    return this.record !== undefined
  }
  /** Shared hosting unless the record says otherwise. */
  private isGroup = (...groups: PlanGroup[]) => this.isLoaded && groups.includes(this.record?.plan?.group ?? 'hosting')
  private limit = (of: 'sites' | 'ftp' | 'mysql' | 'mailQuota' | 'quota' | 'files') =>
    this.isLoaded ? (this.record?.plan?.[of] ?? Infinity) : 0
  private used = (what: keyof CustomerRecord['usage']) => this.record?.usage?.[what] ?? 0
  private isOpen = (service: ClosedService) => this.isLoaded && !this.record?.closedServices?.includes(service)
  private takesPart = (promotion: Promotion) => this.record?.promotions?.includes(promotion) ?? false
  private warning = (name: keyof CustomerRecord['warnings']) => this.record?.warnings?.[name] === true

  // Who it is
  getId = () => this.record?.id ?? 0
  getLogin = () => this.record?.login ?? ''
  isDev = () => this.record?.isDeveloper === true
  /** The login that owns its group of accounts. */
  isMasterLogin = () => this.isLoaded && this.record?.isMasterLogin !== false
  isLoginMasterAccount = () => this.isMasterLogin()
  getRegisterDate = () => this.record?.registerDate ?? ''
  isRegistrationComplete = () => this.isLoaded && this.record?.isRegistrationComplete !== false
  isMoving = () => this.record?.isMoving === true
  getUserUpdatePasswordDate = () => this.record?.passwordUpdateDate ?? ''
  getFio = () => this.record?.fullName ?? ''
  getTel = () => this.record?.phone ?? ''
  getContMail = () => this.record?.contactEmail ?? ''
  getBillMail = () => this.record?.billingEmail ?? ''
  getPaAddress = () => this.record?.postalAddress ?? ''
  getBankName = () => this.record?.bankName ?? ''
  getBik = () => this.record?.bik ?? ''
  isOrganization = () => this.record?.isOrganization === true
  isRU = () => this.isLoaded && this.record?.billing !== 'ua'
  isUA = () => this.record?.billing === 'ua'
  isFromRussia = () => this.isLoaded && (this.record?.country ?? 'ru') === 'ru'
  isSNG = () => this.isLoaded && commonwealth.includes(this.record?.country ?? 'ru')
  getDisableInfoChange = () => this.record?.isInfoChangeDisabled === true
  isPhoneVerificationNeeded = () => this.record?.isPhoneVerificationNeeded === true
  getClientIp = () => this.record?.clientIp ?? ''
  getUserIp = () => this.record?.userIp ?? ''
  getServerName = () => this.record?.serverName ?? ''
  getAccountHost = () => this.record?.accountHost ?? ''

  // Plan
  getPlanName = () => this.record?.plan?.name ?? ''
  isFreeHosting = () => this.isGroup('free')
  isHostingGroup = () => this.isGroup('free', 'hosting', 'vip', 'bitrix')
  isDedicatedServer = () => this.isGroup('dedicated', 'dedicatedNoAdmin')
  isDedicatedServerWithAdmin = () => this.isGroup('dedicated')
  isDedicatedServerNoAdmin = () => this.isGroup('dedicatedNoAdmin')
  isCloudPlan = () => this.isGroup('cloud')
  isDomainParking = () => this.isGroup('parking')

  // What is used and what the plan allows; sizes in megabytes, Infinity without a limit
  getSitesCount = () => this.used('sites')
  getPlanSites = () => this.limit('sites')
  planSitesIsInfinite = () => this.getPlanSites() === Infinity
  getFtpCount = () => this.used('ftp')
  getPlanFtp = () => this.limit('ftp')
  planFtpIsInfinite = () => this.getPlanFtp() === Infinity
  getMysqlCount = () => this.used('mysql')
  getPlanMysql = () => this.limit('mysql')
  planMysqlIsInfinite = () => this.getPlanMysql() === Infinity
  getMysqlSize = () => this.used('mysqlSize')
  getMysqlQuotaMax = () => this.record?.plan?.mysqlQuota ?? 0
  getMailSize = () => this.used('mailSize')
  getPlanMailQuota = () => this.limit('mailQuota')
  planMailQuotaIsInfinite = () => this.getPlanMailQuota() === Infinity
  getUserQuotaSize = () => this.used('quotaSize')
  getPlanQuota = () => this.limit('quota')
  planQuotaIsInfinite = () => this.getPlanQuota() === Infinity
  getUserQuotaFiles = () => this.used('quotaFiles')
  getPlanQuotaFiles = () => this.limit('files')
  getDomainsCount = () => this.used('domains')
  getDedicatedIpCount = () => this.used('dedicatedIps')
  /** Daily load that the plan allows. */
  getPlanCp = () => this.record?.plan?.cp ?? 0
  getPlanMysqlCp = () => this.record?.plan?.mysqlCp ?? 0
  /** How many of each cloud service the account may have. */
  getCustomerLimits = async () => this.record?.cloudLimits ?? { error: { code: 'CUSTOMER_NOT_FOUND', message: '' } }

  // Money
  isBlocked = () => Boolean(this.record?.blocked)
  isBlockedByMoney = () => this.record?.blocked === 'money'
  /** By the provider's staff. */
  isBlockedManually = () => this.record?.blocked === 'manual'
  /** "dd.MM.yyyy" */
  getBlockDate = () => this.record?.blockDate ?? ''
  getPayDays = () => this.record?.payDays ?? 0
  getFreeDays = () => this.record?.freeDays ?? 0
  getSummaryTotalRate = () => this.record?.dailyRate ?? 0
  hasPayOffer = () => this.record?.hasPayOffer === true
  isHourlyBillingEnabled = () => this.record?.isHourlyBilling === true
  getPromisePayInfo = (): Partial<NonNullable<CustomerRecord['promisedPay']>> => this.record?.promisedPay ?? {}
  isAllowedToPromise = () => (this.record?.promisedPay?.max_pay ?? 0) > 0

  // What may be used
  hasFullPanelAccess = () => this.isLoaded && this.record?.isInRecoveryQueue !== true
  isSectionRecoveryRestricted = (section: string) =>
    this.record?.isInRecoveryQueue === true && sectionsOfData.includes(section)
  /** `section`: the first segment of a path, empty for the root. */
  isRouteForbidden = (section: string): boolean =>
    this.isLoaded ? isSectionForbidden(section, this) : section === 'subdomains'
  /** Closed to this account by the provider, whatever the plan. */
  isServiceClosed = (service: ClosedService) => this.isLoaded && !this.isOpen(service)
  isVpsAvailable = () => this.isOpen('vps')
  isVpsCreated = () => this.record?.hasCreatedServer === true
  isSshAvailable = () => this.isLoaded && this.record?.isSshAvailable !== false
  isSshEnabled = () => this.record?.isSshEnabled === true
  isTerminalAvailable = () => this.isOpen('terminal') && !this.isBlocked()
  isHostingTerminalAvailable = () =>
    this.isTerminalAvailable() && (this.isHostingGroup() || this.isDedicatedServerWithAdmin())
  isIpManageAvailable = () => this.isOpen('ipManagement')
  isSitemovesAvailable = () => this.isOpen('sitemoves')
  isAntivirusAvailable = () => this.isOpen('antivirus')
  isLetsEncryptOrderAvailable = () => this.isOpen('freeCertificates')
  isAllowHttp2 = (domain: string) => this.isLoaded && !this.record?.domainsWithoutHttp2?.includes(domain)
  isUsePhpRedisSession = () => this.record?.isPhpRedisSession === true

  // Bonus domains: by zone, "radix" standing for the zones of one registry
  getBonusDomains = () => this.record?.bonusDomains ?? {}
  getRadixBonusDomains = () => this.record?.radixZones ?? []
  getBonusDomainsAmount = () =>
    Object.values(this.getBonusDomains()).reduce<number>((sum, amount) => sum + (amount ?? 0), 0)
  isRadixGroup = () => this.record?.radixOffer ?? false
  /** A bonus domain pays for one year. */
  haveBonusInTld = (zone: string, period: number | string = 1) =>
    Number(period) === 1 &&
    Boolean(
      this.getBonusDomains()[zone] || (this.getBonusDomains().radix && this.getRadixBonusDomains().includes(zone)),
    )

  // Notices and warnings
  getUserNotice = () => this.record?.userNotice ?? {}
  /** Asynchronous like everything that decides about a navigation. */
  isEulaAccepted = async () => this.isLoaded && !this.getUserNotice().needAcceptEula
  isOfferAccepted = async () => this.isLoaded && !this.getUserNotice().needToAcceptOffer
  getNotifySettings = () => ({
    mode: this.record?.browserNotifySetting?.mode ?? 'disabled',
    sound: this.record?.browserNotifySetting?.sound ?? false,
  })
  hasDomainMove = () => this.warning('domainMove')
  hasNginxRestrictions = () => this.warning('nginxRestrictions')
  isMailBlocked = () => this.warning('mailBlocked')
  isSmtpBlocked = () => this.warning('smtpBlocked')
  hasCrontabRestriction = () => this.warning('crontabRestriction')
  isVirusDetected = () => this.warning('virus')
  isPhpSessionBlocked = () => this.warning('phpSessionBlocked')
  isDomainEsiaRequired = () => this.warning('domainEsia')
  isMysqlSizeWarning = () => Boolean(this.getUserNotice().mysqlOversize)
  isMailSizeWarning = () => this.isLoaded && this.getMailSize() >= this.getPlanMailQuota() * mailWarningShare
  isSiteAnalyzerAlertVisible = () => this.record?.siteAnalyzer !== undefined
  getSiteAnalyzerUrl = () => this.record?.siteAnalyzer?.url ?? ''
  getSiteAnalyzerDomainId = () => this.record?.siteAnalyzer?.domainId ?? 0
  getSiteAnalyzerPageId = () => this.record?.siteAnalyzer?.pageId ?? 0
  getSiteAnalyzerAnalysisId = () => this.record?.siteAnalyzer?.analysisId ?? 0
  getTilvoGuiLink = () => this.record?.profilerGui?.link ?? ''
  getTilvoGuiFqdn = () => this.record?.profilerGui?.fqdn ?? ''
  getTilvoGuiDocumentRoot = () => this.record?.profilerGui?.documentRoot ?? ''

  // Promotions
  isK8sTesting = () => this.takesPart('k8sTesting')
  isNy2026PromoAvailable = () => this.takesPart('ny2026')
  isNy2026PromoBannerAvailable = () => this.takesPart('ny2026Banner')
  isNy2025PromoCashbackAvailable = () => this.takesPart('ny2025Cashback')
  isMemberGiftStorePromo = () => this.takesPart('giftStore')
  isAnnualDiscountAvailable = () => this.takesPart('annualDiscount')
  isCloudCashbackAvailable = () => this.takesPart('cloudCashback')
  comeback2021IsAvailable = () => this.takesPart('comeback2021')
  comeback2021IsEnabled = () => this.takesPart('comeback2021Enabled')
  /** Offered (null), or taken and not over yet. Not for those who take part in the newer promotion. */
  cloud1RublePromoIsAvailable = () =>
    !this.isNy2026PromoAvailable() &&
    ([null, 'activeFirst', 'active'] as unknown[]).includes(this.getUserNotice().cloud1Ruble2022Promo)
  hasPhpshop2017Promo = () => this.getUserNotice().registerPromocode !== undefined
}

/** Over a record, or over a reactive reference to one whose changes the answers then follow. */
export const createCustomerModel = (source: MaybeRefOrGetter<ReceivedCustomer | undefined>) => new CustomerModel(source)
