/** What the screens show of the payment service's records. Pure functions; the store does the asking. */
import { t } from '@/core/text/i18n'
import {
  Country,
  Currency,
  PaymentType,
  type AccountType,
  type CalculatedPeriod,
  type OptionCost,
  type OptionToRenew,
  type Payer,
  type PayersResponse,
  type PaymentMethod,
} from '@/service-definitions/payment.v1'
import { roundTo } from '@/uikit/text/formatters'

/** The most that a customer may type as an amount of money. */
export const MAX_AMOUNT = 999_999

type Translate = (text: string, values?: unknown[]) => string

export interface PaymentMethodModel {
  accountType: AccountType[] | null
  /** The customer says himself whether a person or an organisation pays. */
  canChangeAccountType: boolean
  defaultAccountType: AccountType | null
  card?: PaymentMethod['card']
  country: Country | null
  currency: Currency | null
  type: PaymentType | null
  default: boolean
  /** Of the method's page below /pay; empty: it has none. */
  typePath: string
  /** Its name for the customer. */
  typePretty: string
  isRU: boolean
  isUA: boolean
  isOther: boolean
}

/** What tells one kind of method from another, in the service's record and in ours. */
type MethodKind = {
  type?: PaymentType | null
  country?: Country | null
  currency?: Currency | null
  card?: PaymentMethod['card']
}

const isType = (method: MethodKind | undefined, ...types: PaymentType[]) => types.includes(method?.type as PaymentType)

export const isPaykeeperAlfa = (method?: MethodKind) => isType(method, PaymentType.PAYKEEPER_ALFA)
/** Through the fast payment system, by QR code. */
export const isSbpMethod = (method?: MethodKind) => isType(method, PaymentType.PAYKEEPER, PaymentType.PAYKEEPER_ALFA)
export const isCardMethod = (method?: MethodKind) => isType(method, PaymentType.YANDEX_CARD, PaymentType.PAYSELECTION)

/** The service's list as it is offered: cards of other countries are paid through Robokassa, wallets not in Ukraine. */
export function adjustPaymentMethods(methods: PaymentMethod[]): PaymentMethod[] {
  const robokassa = methods.find(({ type, country }) => type === PaymentType.ROBOKASSA && country === Country.OTHER)
  const all = robokassa ? [...methods, { ...robokassa, type: PaymentType.YANDEX_CARD }] : methods
  return all.filter(({ type, country }) => type !== PaymentType.YANDEX_WALLET || country !== Country.UA)
}

const typePaths: Partial<Record<PaymentType, string>> = {
  PAYSELECTION: 'card',
  YANDEX_CARD: 'card',
  YANDEX_WALLET: 'yandex',
  ROBOKASSA: 'robokassa',
  RECEIPT: 'receipt',
  BILL: 'bill',
  PAYKEEPER: 'sbp',
  PAYKEEPER_ALFA: 'sbp',
}
const isForeignPayselection = ({ type, country }: MethodKind) =>
  type === PaymentType.PAYSELECTION && country === Country.OTHER

export const getPaymentTypePath = (method: MethodKind) =>
  isForeignPayselection(method) ? 'payselection' : (typePaths[method.type!] ?? '')

export function getPaymentTypePretty(method: MethodKind, translate: Translate): string {
  const { type, country, currency, card } = method
  const suffix = country === Country.OTHER && currency === Currency.UAH ? ` (${translate('Украина')})` : ''
  if (isForeignPayselection(method)) return translate('Payselection')
  if (isCardMethod(method)) return translate('Банковская карта')
  if (isSbpMethod(method)) return translate('QR-код')
  if (type === PaymentType.LINKED_CARD) return translate('Привязанная карта ****{0}', [card?.number ?? ''])
  if (type === PaymentType.YANDEX_WALLET) return translate('ЮMoney')
  if (type === PaymentType.ROBOKASSA) return translate('Robokassa')
  if (type === PaymentType.RECEIPT) return translate('Квитанция в банке') + suffix
  if (type === PaymentType.BILL) return translate('Безналичный способ') + suffix
  return ''
}

export const mapPaymentMethod = (method: PaymentMethod, translate: Translate): PaymentMethodModel => ({
  accountType: method.account_type ?? null,
  canChangeAccountType: (method.account_type?.length ?? 0) > 1,
  defaultAccountType: method.default_account_type ?? null,
  card: method.card,
  country: method.country ?? null,
  currency: method.currency ?? null,
  type: method.type ?? null,
  default: method.default ?? false,
  typePath: getPaymentTypePath(method),
  typePretty: getPaymentTypePretty(method, translate),
  isRU: method.country === Country.RU,
  isUA: method.country === Country.UA,
  isOther: method.country === Country.OTHER,
})

export interface PaymentPayer {
  /** Its place among the account's payers, from 1; 0: typed in by hand. */
  id: number
  type: 'org' | 'person'
  name: string
  address: string
  default: boolean
  phone?: string
  phonePretty: string
  taxpayerNumber?: string
  kpp?: string
}

/** Russian numbers begin with +7, however they were written. */
export function formatPayerPhone(phone = '') {
  const digits = phone.replace(/\D/g, '')
  return digits.length === 11 ? phone.replace(/^[78]/, '+7') : phone
}

const mapPayer = (payer: Payer, type: PaymentPayer['type'], id: number): PaymentPayer => ({
  id,
  type,
  name: payer.name ?? '',
  address: payer.address ?? '',
  default: payer.default ?? false,
  phonePretty: formatPayerPhone(payer.phone),
  ...('phone' in payer && { phone: payer.phone }),
  ...('taxpayer_number' in payer && { taxpayerNumber: payer.taxpayer_number }),
  ...('kpp' in payer && { kpp: payer.kpp }),
})

/** Organisations first; the ids count on through both lists. */
export function mapPayers({ org_payer = [], person_payer = [] }: PayersResponse): PaymentPayer[] {
  const organisations = org_payer.map((payer, index) => mapPayer(payer, 'org', index + 1))
  const persons = person_payer.map((payer, index) => mapPayer(payer, 'person', org_payer.length + index + 1))
  return [...organisations, ...persons]
}

export const createEmptyPayer = (type: PaymentPayer['type']): PaymentPayer => mapPayer({}, type, 0)

export interface PlanOptionsGroup {
  amount: number
  /** Russian text, to be translated where it is shown. */
  name: string
  type: string
}

export interface PaymentPeriod {
  months: number | null
  amount: number | null
  /** null: there is nothing to pay. */
  amountWithoutDebt: number | null
  debt: number | null
  currency: Currency | null
  planCost: number | null
  dailyOptionCost: OptionCost[] | null
  optionToRenew: OptionToRenew[] | null
  /** The promotional discount within `planOptionsGroups`. */
  discount: PlanOptionsGroup | null
  /** The largest first. */
  planOptionsGroups: PlanOptionsGroup[]
}

const optionGroups: [name: string, type: string, members: string[]][] = [
  ['Резервные копии', 'backup_on_demand', ['backup_on_demand']],
  ['Выделенные IP адреса', 'ip', ['dedicated_ip', 'subnet_29', 'subnet_30']],
  [
    'Сервисы',
    'microservice',
    ['microservice_memcache', 'microservice_redis', 'microservice_sphinx', 'microservice_tarantool'],
  ],
  ['Дополнительное CP', 'plan_cp', ['plan_cp']],
  ['Дополнительные сайты', 'plan_multi_dom', ['plan_multi_dom']],
  ['Дополнительное MySQL CP', 'plan_mysql_cp', ['plan_mysql_cp']],
  ['Дополнительная квота', 'plan_quota', ['plan_quota']],
  ['SSL-сертификаты', 'ssl_count', ['ssl_count']],
  ['VPS снапшоты', 'vps_snapshot', ['vps_snapshot']],
]

/** Under which name an option is summed up. */
export function getRenewOptionGroup(name: string, type: string, subtype?: string): { name: string; type: string } {
  if (subtype === 'cloud-mysql' || subtype === 'cloud-postgresql')
    return { name: 'Облачные базы данных', type: 'cloud-databases' }
  const [groupName, groupType] = optionGroups.find(([, , members]) => members.includes(type)) ?? [name, type]
  return { name: groupName, type: groupType }
}

export function groupPlanOptions({ daily_option_cost = [], option_to_renew = [] }: CalculatedPeriod) {
  const items: OptionCost[] = [
    ...daily_option_cost,
    ...option_to_renew.map(({ rate, ...item }) => ({ ...item, amount: rate })),
  ]
  const groups = new Map<string, PlanOptionsGroup>()
  for (const { amount, name, type, subtype } of items) {
    if (!amount || !name || !type) continue
    const group = getRenewOptionGroup(name, type, subtype)
    const sum = (groups.get(group.type)?.amount ?? 0) + amount
    groups.set(group.type, { name: groups.get(group.type)?.name ?? group.name, type: group.type, amount: sum })
  }
  return {
    planOptionsGroups: [...groups.values()].sort((a, b) => b.amount - a.amount),
    discount: groups.get('promo_discount') ?? null,
  }
}

export const mapPaymentPeriod = (period: CalculatedPeriod): PaymentPeriod => ({
  months: period.months ?? null,
  amount: period.amount ?? null,
  amountWithoutDebt: period.amount ? period.amount - (period.debt ?? 0) : null,
  debt: period.debt ?? null,
  currency: period.currency ?? null,
  planCost: period.plan_cost ?? null,
  dailyOptionCost: period.daily_option_cost ?? null,
  optionToRenew: period.option_to_renew ?? null,
  ...groupPlanOptions(period),
})

/** An account that pays for nothing yet: its periods say nothing about what it will need. */
export const isAllPeriodsFree = (periods: PaymentPeriod[]) =>
  periods.length > 0 &&
  periods.every(
    ({ planCost, dailyOptionCost, optionToRenew }) => !planCost && !dailyOptionCost?.length && !optionToRenew?.length,
  )

/** Roubles for one unit of a currency, by its code. */
export type CurrencyRates = Partial<Record<Currency, number>>

/** Rates move between the typing and the payment. */
const rateMargin = 0.05

/** The largest payment; in whole units of the currency. */
export function getMaxAmountInCurrency(currency?: Currency | null, rates?: CurrencyRates | null) {
  const rate = currency && currency !== Currency.RUB && rates?.[currency]
  return rate ? Math.floor((MAX_AMOUNT * (1 - rateMargin)) / rate) : MAX_AMOUNT
}

/** The history of payments and charges: the newest year and month come first. */
export interface HistoryMonth {
  DATA: { SUM: number | string }[]
  /** The month's own sum. */
  SALDO?: number
  /** What was on the account at its end. */
  BALANCE?: number
}
interface HistoryYear {
  MONTHS: HistoryMonth[]
}

const toKopecks = (sum: number) => roundTo(sum, 2)

/** Fills SALDO and BALANCE of every month. */
export function calculateHistoryBalances<Year extends HistoryYear>(years: Year[]): Year[] {
  let balance = 0
  for (const month of years.flatMap(({ MONTHS }) => MONTHS).reverse()) {
    const sum = month.DATA.reduce((total, { SUM }) => total + Number(SUM), 0)
    balance += sum
    month.SALDO = toKopecks(sum)
    month.BALANCE = toKopecks(balance)
  }
  return years
}

export const countryName = (country: Country) =>
  ({ RU: t('Россия'), OTHER: t('Другие страны'), UA: t('Украина') })[country]
