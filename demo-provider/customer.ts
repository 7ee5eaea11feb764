/** What the provider knows about each customer; the older panel hands it out as the customer record. */
import type { CustomerInfo } from '@/service-definitions/customerProtected.v1'
import type { CustomerRecord } from '@/service-definitions/customerRecord'
import { day, russianDay } from './dates'
import { worldState, type AccountKind, type World } from './world'

/** Parts of a record, one level deep: `{ usage: { ftp: 3 } }`. */
export type CustomerFacts = {
  /**
   * Lists and plain values have to be given whole, while an object may be given in part, because
   * mergeFacts joins objects key by key and replaces everything else.
   */
  [K in keyof CustomerRecord]?: CustomerRecord[K] extends readonly unknown[] | string | number | boolean | undefined
    ? CustomerRecord[K]
    : Partial<CustomerRecord[K]>
}

const hostingPlan: CustomerRecord['plan'] = {
  name: 'Zorun Pro',
  group: 'hosting',
  sites: 25,
  ftp: null,
  mysql: null,
  quota: 25_000,
  mailQuota: 10_000,
  files: 500_000,
  mysqlQuota: 5_000,
  cp: 120,
  mysqlCp: 2_000,
}
const freePlan: CustomerRecord['plan'] = {
  name: 'Zorun Free',
  group: 'free',
  sites: 1,
  ftp: 1,
  mysql: 1,
  quota: 1_000,
  mailQuota: 100,
  files: 10_000,
  mysqlQuota: 300,
  cp: 10,
  mysqlCp: 100,
}
/**
 * The free plan is spread first so that the zeros below win over it. What isn't named here stays
 * as in the free plan, such as mailQuota 100 and mysqlQuota 300.
 */
const cloudPlan: CustomerRecord['plan'] = {
  ...freePlan,
  name: 'Zorun Cloud',
  group: 'cloud',
  sites: 0,
  ftp: 0,
  mysql: 0,
  quota: 0,
  files: 0,
}

/**
 * A complete record, on which the differences of each kind of account are then laid. The plan is
 * copied so that no customer's record holds the shared hostingPlan object. The payDays and
 * blockDate given here are replaced by the facts about money whenever customerRecord is read.
 */
const paid = ({ login, id }: World): CustomerRecord => ({
  id,
  login,
  registerDate: '2021-04-12',
  isRegistrationComplete: true,
  isMoving: false,
  isInRecoveryQueue: false,
  isDeveloper: false,
  isMasterLogin: true,
  fullName: 'Климова Вера Андреевна',
  phone: '+7 921 555 01 10',
  contactEmail: `${login}@mail.example`,
  billingEmail: `${login}@mail.example`,
  postalAddress: '190000, Санкт-Петербург, ул. Почтамтская, д. 9, кв. 4',
  bankName: '',
  bik: '',
  isOrganization: false,
  country: 'ru',
  billing: 'ru',
  isInfoChangeDisabled: false,
  isPhoneVerificationNeeded: false,
  passwordUpdateDate: day(-40),
  clientIp: '203.0.113.24',
  userIp: '198.51.100.17',
  serverName: 'vega',
  accountHost: `${login}.vega.zorun.example`,
  plan: { ...hostingPlan },
  usage: {
    sites: 4,
    ftp: 3,
    mysql: 5,
    mysqlSize: 412,
    mailSize: 2_350,
    quotaSize: 9_870,
    quotaFiles: 84_210,
    domains: 6,
    dedicatedIps: 1,
  },
  hasCreatedServer: true,
  freeDays: 0,
  payDays: 0,
  blockDate: '',
  dailyRate: 46.5,
  hasPayOffer: true,
  isHourlyBilling: true,
  bonusDomains: { ru: 1, radix: 1 },
  radixZones: ['site', 'online', 'store'],
  isSshAvailable: true,
  isSshEnabled: false,
  isPhpRedisSession: false,
  closedServices: [],
  warnings: {},
  promotions: [],
  userNotice: {},
  browserNotifySetting: { mode: 'disabled', sound: false },
})

const free: CustomerFacts = {
  plan: freePlan,
  usage: { sites: 1, ftp: 1, mysql: 1, mysqlSize: 12, mailSize: 0, quotaSize: 240, quotaFiles: 3_120, domains: 1 },
  dailyRate: 0,
  hasCreatedServer: false,
  bonusDomains: {},
  isSshAvailable: false,
  closedServices: ['partnership', 'antivirus'],
}
const cloud: CustomerFacts = {
  plan: cloudPlan,
  usage: { sites: 0, ftp: 0, mysql: 0, mysqlSize: 0, mailSize: 0, quotaSize: 0, quotaFiles: 0, domains: 1 },
  bonusDomains: {},
  isSshAvailable: false,
}

/**
 * A kind that is absent here has the paid record unchanged. Objects may be partial: "trouble"
 * names three sizes in `usage`, and its counts, such as 4 sites, remain those of the paid record.
 */
const differences: Partial<Record<AccountKind, CustomerFacts>> = {
  demo: {
    warnings: { virus: true },
    siteAnalyzer: { url: 'https://blog.example', domainId: 12, pageId: 48, analysisId: 305 },
  },
  free,
  cloud,
  blocked: { blocked: 'money' },
  creating: { isRegistrationComplete: false, registerDate: day() },
  moving: { isMoving: true },
  recovery: { isInRecoveryQueue: true },
  trouble: {
    usage: { mailSize: 9_900, mysqlSize: 5_900, quotaSize: 24_600 },
    warnings: { domainMove: true, nginxRestrictions: true, smtpBlocked: true, crontabRestriction: true },
    userNotice: { mysqlOversize: { current: 5_900, limit: 5_000 } },
  },
  newbie: {
    ...cloud,
    registerDate: day(),
    hasCreatedServer: false,
    userNotice: { needAcceptEula: true, needToAcceptOffer: true },
  },
  noemail: { ...free, contactEmail: '', billingEmail: '', registerDate: day(-3) },
}

/** Sections and counts live in packages of their own: each says what the record shall tell of them. */
const sources: ((world: World) => CustomerFacts)[] = []
/**
 * Sources run again on each customerRecord call, in the order they were added, so facts about time
 * or money stay current and a later source wins over an earlier one on the same field.
 */
export const customerFacts = (source: (world: World) => CustomerFacts) => void sources.push(source)

/**
 * `typeof` says 'object' for null and for lists too. Both are excluded so that they replace the
 * old value; spreading a list into an object would turn it into numbered keys.
 */
const isGroup = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Returns a new record and changes neither argument, so facts laid on for one reading don't end up
 * in the stored customer.
 */
export function mergeFacts(record: CustomerRecord, facts: CustomerFacts): CustomerRecord {
  const merged: Record<string, unknown> = { ...record }
  for (const [name, value] of Object.entries(facts)) {
    const known = merged[name]
    // Two objects are joined, with the new keys winning; in other cases the new value replaces the
    // old. A key that is present with undefined also replaces, which is how a fact clears a field,
    // whereas a missing key leaves the field alone.
    merged[name] = isGroup(value) && isGroup(known) ? { ...known, ...value } : value
  }
  return merged as unknown as CustomerRecord
}

/** What changes with the customer's own actions; handlers write to it. */
export const customer = worldState((world) => mergeFacts(paid(world), differences[world.kind] ?? {}))

/** The record as it is now, with what the other packages know. */
export const customerRecord = (world: World) =>
  sources.reduce((record, source) => mergeFacts(record, source(world)), customer(world))

/** Creating and moving an account takes a minute from the moment somebody looks. */
const minute = 60_000
const firstSeen = worldState(() => Date.now())
// The first look starts the clock, so the difference is about 0 and the stored flags stand. After
// more than 60,000 ms both flags are overridden for either kind; the one that doesn't concern it
// already had that value.
customerFacts((world) => {
  if (world.kind !== 'creating' && world.kind !== 'moving') return {}
  const done = Date.now() - firstSeen(world) > minute
  return done ? { isRegistrationComplete: true, isMoving: false } : {}
})

export interface Money {
  /** The customer's own, in roubles. */
  balance: number
  /** A promised payment that has not been paid back. */
  promised: number
}
const balances: Partial<Record<AccountKind, number>> = { free: 0, noemail: 0, newbie: 0, blocked: -93, trouble: 190 }
/**
 * The fallback uses `??` because 0 is a real balance here: "free" must keep its 0 and not get
 * 12,480.5.
 */
export const money = worldState<Money>(({ kind }) => ({ balance: balances[kind] ?? 12_480.5, promised: 0 }))
const promiseLimits = { min_pay: 100, max_pay: 1_500, step_pay: 100 }

// Reads customer(world) and not customerRecord(world): this function is itself one of the sources,
// so asking for the full record would call it again without end.
customerFacts((world) => {
  const { dailyRate, blocked } = customer(world)
  const { balance, promised } = money(world)
  // How many whole days the money lasts: 12,480.5 / 46.5 is 268.4, so 268 days, and 190 / 46.5
  // gives 4. A debt of 93 would give -2 and is raised to 0. A daily rate of 0 is caught first, as
  // it can't be divided by.
  const payDays = dailyRate ? Math.max(0, Math.floor((balance + promised) / dailyRate)) : 0
  // With a balance of -93 and a promise of 100 the sum is 7, so `blocked` is given as undefined
  // and mergeFacts clears it in the record, while the stored customer stays 'money'. The limits
  // for a promise are given only when none is outstanding and the plan costs something per day.
  return {
    payDays,
    blockDate: blocked === 'money' ? russianDay(-1) : dailyRate ? russianDay(payDays) : '',
    blocked: blocked === 'money' && balance + promised > 0 ? undefined : blocked,
    promisedPay: promised || !dailyRate ? undefined : promiseLimits,
    balance,
    blockedBalance: promised,
  }
})

/** What only the account settings show of the owner. */
export const ownerDetails = worldState<CustomerInfo>(() => ({
  extra_email: [],
  birth_date: '1988-03-14',
  passport: { has_passport: true, series: '4012', number: '345678', issue_date: '2014-05-20', issued_by: 'ТП № 7' },
  receive_paper_invoices: false,
  notification: {
    sms: true,
    sms_billing: true,
    sms_services: false,
    sms_account: true,
    emergency_sms: false,
    email_marketing: false,
    receive_news: true,
  },
}))
