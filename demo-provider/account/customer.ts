/** What the provider knows about each customer; the older panel hands it out as the customer record. */
import type { CustomerInfo } from '@/service-definitions/customerProtected.v1'
import type { CustomerRecord } from '@/service-definitions/customerRecord'
import { differences, paid } from './accountKinds'
import { russianDay } from '../server/dates'
import { startJob } from '../server/jobs'
import { worldState, type AccountKind, type World } from '../server/world'

const nested = ['plan', 'usage', 'warnings', 'userNotice'] as const
type Nested = (typeof nested)[number]

/** Parts of a record; of the nested ones only what differs: `{ usage: { ftp: 3 } }`. */
export type CustomerFacts = Partial<Omit<CustomerRecord, Nested>> & { [N in Nested]?: Partial<CustomerRecord[N]> }

/** What a section counts, its own file adds to the record: `customerFacts((world) => ({ usage: { ftp: hosting(world).ftp.length } }))`. */
const sources: ((world: World) => CustomerFacts)[] = []
export const customerFacts = (source: (world: World) => CustomerFacts) => void sources.push(source)

export function mergeFacts(record: CustomerRecord, facts: CustomerFacts) {
  const merged = { ...record, ...facts } as CustomerRecord
  for (const name of nested) Object.assign(merged, { [name]: { ...record[name], ...facts[name] } })
  return merged
}

/** What changes with the customer's own actions; handlers write to it. */
export const customer = worldState((world) => mergeFacts(paid(world), differences[world.kind] ?? {}))

/** The record as it is now, with what the other packages know. */
export const customerRecord = (world: World) =>
  sources.reduce((record, source) => mergeFacts(record, source(world)), customer(world))

/** Creating and moving an account takes a minute from the moment somebody looks. */
const minute = 60_000
const preparation = worldState((world) => startJob(world, minute))
function prepared(world: World): Partial<CustomerRecord> {
  if (world.kind !== 'creating' && world.kind !== 'moving') return {}
  return preparation(world).isRunning ? {} : { isRegistrationComplete: true, isMoving: false }
}
customerFacts(prepared)

/** What is billed by the day beside the plan: each file that sells something adds its sum with `billedDaily`. */
const bills: ((world: World) => number)[] = []
export const billedDaily = (bill: (world: World) => number) => void bills.push(bill)

/** In roubles, the plan and everything else. */
const dailyCost = (world: World) =>
  Math.round(bills.reduce((sum, bill) => sum + bill(world), customer(world).dailyRate) * 100) / 100

export interface Money {
  /** The customer's own, in roubles. */
  balance: number
  /** A promised payment that has not been paid back. */
  promised: number
}
const balances: Partial<Record<AccountKind, number>> = {
  free: 0,
  noemail: 0,
  newbie: 0,
  blocked: -93,
  trouble: 9_190,
  startup: -1_000,
  short: 20,
}
export const money = worldState<Money>(({ kind }) => ({
  balance: balances[kind] ?? 112_480.5,
  promised: kind === 'startup' ? 15_000 : 0,
}))
/** Takes the price from the balance; false when it is not there. */
export function charge(world: World, price: number) {
  const sums = money(world)
  if (price && sums.balance < price) return false
  sums.balance = Math.round((sums.balance - price) * 100) / 100
  return true
}
export function blockReason(world: World) {
  const { blocked } = customer(world)
  const { balance, promised } = money(world)
  return blocked === 'money' && balance + promised > 0 ? undefined : blocked
}

/** The record without what has to be counted: all that the customer's other accounts show of this one. */
export const briefRecord = (world: World) => ({
  ...customer(world),
  ...prepared(world),
  blocked: blockReason(world),
})

/** At most what a week costs. */
const promiseLimits = (dailyRate: number) => ({
  min_pay: 100,
  max_pay: Math.max(1_500, Math.ceil((dailyRate * 7) / 100) * 100),
  step_pay: 100,
})

customerFacts((world) => {
  const { blocked } = customer(world)
  const dailyRate = dailyCost(world)
  const { balance, promised } = money(world)
  const payDays = dailyRate ? Math.max(0, Math.floor((balance + promised) / dailyRate)) : 0
  return {
    dailyRate,
    payDays,
    blockDate: blocked === 'money' ? russianDay(-1) : dailyRate ? russianDay(payDays) : '',
    blocked: blockReason(world),
    promisedPay: promised || !dailyRate ? undefined : promiseLimits(dailyRate),
    balance,
    blockedBalance: promised,
  }
})

/** What only the account settings show of the owner. */
export const ownerDetails = worldState<CustomerInfo>(({ kind }) => ({
  ...(kind === 'company' && {
    company_name: 'ООО «Северный ветер»',
    taxpayer_number: '7801234564',
    kpp: '780101001',
    legal_address: 'г Санкт-Петербург, ул Почтамтская, д 9',
    organization_phone: '+7 812 555 01 20',
  }),
  extra_email: kind === 'company' ? Array.from({ length: 9 }, (_, index) => `office${index + 1}@wind.example`) : [],
  birth_date: '14.03.1988',
  passport: { has_passport: true, series: '4012', number: '345678', issue_date: '20.05.2014', issued_by: 'ТП № 7' },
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
