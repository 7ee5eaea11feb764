/** Topping up the balance: methods, periods, payers, payments and the card bound for automatic charges. */
import { asRead, defineService, del, get, names, post, put, type Empty, type Refusal } from './defineService'

export const RecurringPeriod = names('NONE', 'MONTH', 'YEAR', 'TWO_YEARS', 'ANY')
export type RecurringPeriod = keyof typeof RecurringPeriod
export const Currency = names('RUB', 'UAH', 'USD', 'EUR', 'KZT')
export type Currency = keyof typeof Currency
export const AccountType = names('PERSON', 'ORG')
export type AccountType = keyof typeof AccountType
export const Country = names('OTHER', 'RU', 'UA')
export type Country = keyof typeof Country
export const PaymentType = names(
  'BILL',
  'LIQPAY',
  'PAYPAL',
  'RECEIPT',
  'ROBOKASSA',
  'TERMINAL',
  'TERMINAL_UA',
  'YANDEX_WALLET',
  'YANDEX_CARD',
  'YANDEX_WEBMONEY',
  'FONDY',
  'LINKED_CARD',
  'LIQPAY_CARD',
  'LIQPAY_DELAYED',
  'CLOUDPAYMENTS',
  'PAYBOX',
  'PAYSELECTION',
  'PAYKEEPER',
  'PAYKEEPER_ALFA',
  'ONEVISION',
  'PAYSAGE',
)
export type PaymentType = keyof typeof PaymentType

/** From where in the provider's sites a payment was begun. */
export const PaymentSource = names('UNKNOWN', 'CP_PAY', 'CP_MODAL', 'SITE')
export type PaymentSource = keyof typeof PaymentSource
/** How the customer pays at the gateway of the Yandex kinds. */
export const YandexWay = names('YANDEX_WALLET', 'WEBMONEY', 'CARD')
export type YandexWay = keyof typeof YandexWay

export interface PaymentMethod {
  type?: PaymentType
  country?: Country
  currency?: Currency
  /** Who may pay so. */
  account_type?: AccountType[]
  default_account_type?: AccountType
  default?: boolean
  /** Of a linked card: its last digits. */
  card?: { number?: string }
}

export interface OptionCost {
  amount?: number
  name?: string
  type?: string
  subtype?: string
}
export interface OptionToRenew {
  rate?: number
  name?: string
  type?: string
}
/** What the account's services cost for a number of months. */
export interface CalculatedPeriod {
  amount?: number
  debt?: number
  currency?: Currency
  months?: number
  plan_cost?: number
  daily_option_cost?: OptionCost[]
  option_to_renew?: OptionToRenew[]
}
export type CalculateErrorCode = '_' | 'INVALID_PERIOD' | 'INVALID_OPTION_TEMPLATE'

export interface Payer {
  name?: string
  address?: string
  default?: boolean
  phone?: string
  taxpayer_number?: string
  kpp?: string
}
export interface PayersResponse {
  org_payer?: Payer[]
  person_payer?: Payer[]
}

/** The common fields and exactly one block that names the kind of payment. */
export interface CreatePaymentRequest {
  amount: number | null
  account_type?: AccountType | null
  currency?: Currency | null
  /** Login of the account to be topped up; absent or null: the own one. */
  customer_identifier?: string | null
  source: PaymentSource
  bill?: { repeat_in_months: number | null }
  receipt?: { address: string | null; name: string | null; repeat_in_months: number | null }
  paykeeper?: Empty
  paykeeper_alfa?: Empty
  robokassa?: { return_url: string | null }
  payselection?: { period: RecurringPeriod | null; return_url: string | null }
  linked_card?: Empty
  yandex?: { way?: YandexWay; period?: RecurringPeriod; return_url?: string }
}
/** Where and how the customer's browser goes to pay. */
export interface PaymentLocation {
  /** For payments by QR code: the link that opens the bank's application. */
  url?: string
  method?: 'GET' | 'POST' | 'NONE'
  data?: Record<string, string>
  payment_id?: number
  qr_image?: string
  /** The gateway's own id of the payment. */
  external_payment_id?: string
}
export type CreatePaymentErrorCode =
  | '_'
  | 'UNAVAILABLE_METHOD'
  | 'UNAVAILABLE_ACCOUNT_TYPE'
  | 'INVALID_AMOUNT'
  | 'INVALID_PERIOD'
  | 'LINKED_CARD_CHARGING_FAILED'
  | 'LINKED_CARD_OUT_OF_LIMIT'
  | 'EXTERNAL_ERROR'

/** Exactly one of the two. */
export interface PaymentStatusRequest {
  by_payment_id?: { payment_id: number }
  by_external_id?: { external_id: string; type: PaymentType }
}
export type PaymentStatusName = 'NOT_COFIRMED' | 'CONFIRMED' | 'CANCELED' // spelled so by the back end

export class PaymentServiceHttpClient extends defineService('zorun.payment.v1.payment.PaymentServiceHttpClient', {
  getMethods: get<{ customer_identifier?: string }, { method?: PaymentMethod[] }>('/v1/payment/method'),
  calculate: post<
    { months: number[]; option_template?: string[] },
    { success?: { period?: CalculatedPeriod[] }; error?: Refusal<CalculateErrorCode> }
  >('/v1/payment/calculator', asRead),
  getPayers: get<Empty, PayersResponse>('/v1/payment/payer'),
  create: post<CreatePaymentRequest, { location?: PaymentLocation; error?: Refusal<CreatePaymentErrorCode> }>(
    '/v1/payment',
  ),
  getStatus: post<PaymentStatusRequest, { status?: PaymentStatusName }>('/v1/payment/status', asRead),
}) {}

/** A card from which the provider may charge by itself. */
export interface RecurringBinding {
  period?: RecurringPeriod
  provider?: 'YANDEX' | 'LIQPAY' | 'CLOUDPAYMENTS' | 'PAYSELECTION'
  fail_charges?: number
  card?: string
}
export interface RecurringResponse {
  was_used?: boolean
  limit_reached?: boolean
  not_binded?: boolean
  binded?: RecurringBinding
}
export interface RecurringCharge {
  status?: 'SUCCESS' | 'FAIL'
}

export class RecurringServiceHttpClient extends defineService('zorun.payment.v1.recurring.RecurringServiceHttpClient', {
  getInfo: get<Empty, RecurringResponse>('/v1/payment/recurring'),
  unbind: del<Empty, object>('/v1/payment/recurring'),
  changePeriod: put<{ period: RecurringPeriod }, { error?: Refusal<'_' | 'INVALID_PERIOD'> }>(
    '/v1/payment/recurring/period',
  ),
  getHistory: get<Empty, { charge?: RecurringCharge[] }>('/v1/payment/recurring/history'),
}) {}

/** Roubles for one unit of a currency. */
export interface ExchangeRate {
  currency?: Currency
  value?: number
}

export class CurrencyServiceHttpClient extends defineService('zorun.payment.v1.currency.CurrencyServiceHttpClient', {
  getExchangeRates: get<Empty, { rate?: ExchangeRate[] }>('/v1/payment/currency/rate'),
}) {}
