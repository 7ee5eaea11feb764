/** The partner program: referred clients, their payments, the partner's sites and payouts. Amounts are roubles. */
import {
  asRead,
  confidential,
  defineService,
  del,
  get,
  post,
  put,
  repeatable,
  type Empty,
  type Refusal,
} from './defineService'

export type ContractStatus = 'NOT_SIGNED' | 'SIGNED_WITH_BANK_DETAILS' | 'SIGNED_WITHOUT_BANK_DETAILS'

export interface PartnerInfo {
  partner_balance?: number
  sum_payouts?: number
  referral_count?: number
  referral_count_active?: number
}

/**
 * Carries two identifiers of different types: `id` is a number, `transaction_id` a string. They
 * must not be compared with each other or used interchangeably as keys.
 */
export interface Transaction {
  id?: number
  transaction_id?: string
  referral_login?: string
  created_at?: string
  percent?: number
  amount?: number
  profit?: number
  operation?: 'HOSTING' | 'BONUS' | 'DOMAIN' | 'OTHER' | 'BLOCKED' | 'BY_HAND' | 'VOIP' | 'PARKING' | 'VPS'
  type?: 'ADD' | 'DEL' | 'HOLD' | 'BUFFER'
}

export interface Referral {
  id?: number
  login?: string
  blocked?: boolean
  payments?: number
  profit?: number
  registered_at?: string
}

export interface ReferralSite {
  id?: number
  /** With its scheme. */
  hostname?: string
  /**
   * Optional, so an absent value must not be read as a confirmed site.
   */
  validated?: boolean
  added_at?: string
  /** The control file's name without ".txt". */
  hash?: string
}

/**
 * Used twice in `TrafficSource`, for the site as a whole and for each of its pages, so a figure
 * added here appears at both levels.
 */
export interface TrafficFigures {
  hits?: number
  registrations?: number
  profit?: number
}

/** Both addresses are what visitors' browsers have told. */
export interface TrafficSource extends TrafficFigures {
  hostname?: string
  page?: (TrafficFigures & { page?: string })[]
}

/**
 * Chart endpoints return several lists of these side by side. Since `date` may be missing, lists
 * should be matched by date and not by position.
 */
export interface ChartPoint {
  date?: string
  value?: number
}

/** Days as "yyyy-MM-dd". */
interface Period {
  /**
   * Nested and required in full: `{ date_interval: { date_from: '2026-03-01', date_to:
   * '2026-03-31' } }`.
   */
  date_interval: { date_from: string; date_to: string }
}

export interface Search {
  /** Pages count from 0. */
  pagination: { page: number; page_size: number }
}

interface Found {
  pagination?: { total?: number }
}

/** Neither member: all transactions. */
interface TransactionScope {
  /**
   * The scope object itself is required even when nothing is filtered: `scope: {}` asks for all
   * transactions.
   */
  by_referral?: { identifier: string }
  /**
   * Chosen by its presence, as an empty object and not as `true`.
   */
  only_balance_related?: Empty
}

/**
 * These concern the reading of the control file on the site, whereas the codes for adding a site
 * concern the host name. The two calls need separate messages.
 */
export type CheckSiteErrorCode =
  | '_'
  | 'UNAVAILABLE_SITE'
  | 'UNAVAILABLE_FILE'
  | 'WRONG_FILE_FORMAT'
  | 'UNEXPECTED_SITE_RESPONSE'
export type AddSiteErrorCode = '_' | 'SITE_ALREADY_EXISTS' | 'SITE_CANNOT_BE_ADDED' | 'WRONG_HOSTNAME_FORMAT'

/**
 * A site is added first, and the `id` in that answer is the `site_id` for `checkSite` and
 * `removeSite`. The success of a check is an object without declared fields, so only its presence
 * tells anything. `findTransactions` is sent as POST but marked `asRead`, because it searches and
 * changes nothing.
 */
export class PartnerServiceHttpClient extends defineService('zorun.partner.v1.partner.PartnerServiceHttpClient', {
  getInfo: get<Empty, PartnerInfo>('/v1/partner/summary'),
  getContract: get<Empty, { url?: string; status?: ContractStatus }>('/v1/partner/contract', confidential),
  findTransactions: post<Search & { scope: TransactionScope }, Found & { transaction?: Transaction[] }>(
    '/v1/partner/transaction/search',
    asRead,
  ),
  getReferralList: get<Empty, { referral?: Referral[] }>('/v1/partner/referral', confidential),
  getTrafficChart: get<Period, { hit?: ChartPoint[]; registration?: ChartPoint[] }>('/v1/partner/chart/traffic'),
  getMoneyChart: get<Period, { total?: ChartPoint[]; old_referral?: ChartPoint[]; new_referral?: ChartPoint[] }>(
    '/v1/partner/chart/money',
  ),
  getTrafficDetails: get<Period & { from_link: boolean; from_site: boolean }, { source?: TrafficSource[] }>(
    '/v1/partner/traffic',
  ),
  getSiteList: get<Empty, { site?: ReferralSite[] }>('/v1/partner/site'),
  checkSite: post<{ site_id: number }, { success?: object; error?: Refusal<CheckSiteErrorCode> }>(
    '/v1/partner/site/status',
    repeatable,
  ),
  addSite: post<{ hostname: string }, { site?: ReferralSite; error?: Refusal<AddSiteErrorCode> }>('/v1/partner/site'),
  removeSite: del<{ site_id: number }, object>('/v1/partner/site/{site_id}'),
  getRate: get<
    Empty,
    { virtual_percent?: number; vip_percent?: number; vps_percent?: number; bitrix_percent?: number }
  >('/v1/partner/rate'),
}) {}

export interface PayoutOrder {
  id?: number
  amount?: number
  created_at?: string
  status?: 'PROCESSING' | 'DONE' | 'CANCELLED'
  /**
   * Wider than what can be ordered: WEBMONEY occurs in orders that are read, but
   * `CreatePayoutOrderRequest` has no member for it. A list of orders still has to show it.
   */
  type?: 'WEBMONEY' | 'SELF' | 'REFERRAL' | 'BANK' | 'YANDEX'
  /**
   * The member follows `type` in lower case: an order of type "YANDEX" has its wallet in
   * `data.yandex.wallet_id`. BANK has no member, so code must not expect details for each type.
   */
  data?: {
    self?: { auto_payment?: boolean }
    referral?: { login?: string }
    yandex?: { wallet_id?: string }
    webmoney?: { wallet_id?: string }
  }
}

/** The amount and exactly one of the rest. */
export interface CreatePayoutOrderRequest {
  /**
   * The compiler does not enforce the rule of exactly one, as the other members are all optional:
   * `{ amount: 500 }` compiles as well as `{ amount: 500, bank: {} }`. Whoever builds the request
   * has to keep it.
   */
  amount: number
  self?: Empty
  referral?: { identifier: string }
  bank?: Empty
  yandex?: Empty
}

/**
 * Arrives in `error` of an ordinary answer, so `order` must be tested before it is used.
 */
export type CreatePayoutOrderErrorCode =
  | '_'
  | 'NOT_ALLOWED'
  | 'NOT_ENOUGH_BALANCE'
  | 'MINIMUM_LIMIT'
  | 'NOT_IDENTIFIED'
  | 'ACCOUNT_CLOSE'
  | 'ACCOUNT_BLOCKED'
  | 'UNKNOWN_ACCOUNT'
  | 'MAX_LIMIT_REACHED'
  | 'MAX_LIMIT_BY_PERIOD_REACHED'
  | 'PROCESSING'
  | 'ACCOUNT_LIMIT_REACHED'

export interface YandexWallet {
  account?: string
  status?: 'ANONYMOUS' | 'NAMED' | 'IDENTIFIED'
  type?: 'PERSONAL' | 'PROFESSIONAL'
  identified?: boolean
}

/**
 * Reading and refreshing both answer with this type, so the result of `refreshPaymentSystem` can
 * replace settings already held. The minimum is given per system; one system's limit says nothing
 * of the other's.
 */
export interface PaymentSystemSettingsResponse {
  yandex?: { min_amount?: number; auth_url?: string; wallet?: YandexWallet }
  bank?: { min_amount?: number }
}

/**
 * `setAutoPayoutStatus` answers without the new state, so a caller either keeps the value it sent
 * or asks `getAutoPayoutStatus` again.
 */
export class PayoutServiceHttpClient extends defineService('zorun.partner.v1.payout.PayoutServiceHttpClient', {
  findPayoutOrders: post<Search, Found & { payout_order?: PayoutOrder[] }>('/v1/partner/payout/search', asRead),
  createPayoutOrder: post<
    CreatePayoutOrderRequest,
    { order?: PayoutOrder; error?: Refusal<CreatePayoutOrderErrorCode> }
  >('/v1/partner/payout'),
  getAvailableReferralList: get<Empty, { referral?: { login?: string }[] }>(
    '/v1/partner/payout/referral',
    confidential,
  ),
  getPaymentSystemSettings: get<Empty, PaymentSystemSettingsResponse>(
    '/v1/partner/payout/payment-system/settings',
    confidential,
  ),
  refreshPaymentSystem: post<Empty, PaymentSystemSettingsResponse>('/v1/partner/payout/payment-system', repeatable),
  removePaymentSystem: del<{ name: 'YANDEX' }, object>('/v1/partner/payout/payment-system'),
  getAutoPayoutStatus: get<Empty, { active?: boolean }>('/v1/partner/auto-payout/status'),
  setAutoPayoutStatus: put<{ active: boolean }, object>('/v1/partner/auto-payout/status'),
}) {}
