import { createServiceClient } from '@/core/transport/clients'
import { createNamedError } from '@/core/errors/errors'
import { t } from '@/core/text/i18n'
import { latest } from '@/core/async/latest'
import { noCacheOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import {
  CurrencyServiceHttpClient,
  PaymentServiceHttpClient,
  RecurringServiceHttpClient,
  type CalculateErrorCode,
  type ExchangeRate,
  type PaymentType,
  type RecurringPeriod,
  type RecurringResponse,
} from '@/service-definitions/payment.v1'
import { defineTopicStore } from '@/session/topicStore'
import {
  adjustPaymentMethods,
  mapPayers,
  mapPaymentMethod,
  mapPaymentPeriod,
  type CurrencyRates,
  type PaymentMethodModel,
  type PaymentPayer,
} from './paymentModels'

export enum PaymentStatus {
  NotConfirmed,
  Confirmed,
  Canceled,
}

const CURRENCY_RATES_TTL = 3_600_000
const DEFAULT_PAYMENT_MONTHS = [1, 2, 3, 6, 12, 24]
/** Gateways are asked along the way and take their time. */
const PAYMENT_REQUEST_TIMEOUT = 40_000

const monthsOf: Partial<Record<RecurringPeriod, number>> = { MONTH: 1, YEAR: 12, TWO_YEARS: 24 }

/** The card bound for automatic charges. */
const toRecurringInfo = ({ was_used, limit_reached, not_binded, binded }: RecurringResponse) => ({
  wasUsed: was_used ?? null,
  limitReached: limit_reached ?? null,
  notBinded: not_binded ?? null,
  binded: binded ?? null,
  provider: binded?.provider ?? null,
  period: binded?.period ?? null,
  failCharges: binded?.fail_charges ?? null,
  card: binded?.card ?? null,
  months: (binded?.period && monthsOf[binded.period]) ?? 0,
  isBinded: Boolean(binded),
})
export type RecurringInfo = ReturnType<typeof toRecurringInfo>

function toRates(rates: ExchangeRate[] = []): CurrencyRates {
  const known = rates.filter(({ currency, value }) => currency && value)
  return Object.fromEntries(known.map(({ currency, value }) => [currency, value]))
}

const calculateMessages = (): Partial<Record<CalculateErrorCode, string>> => ({
  INVALID_OPTION_TEMPLATE: t('Неправильная опция'),
  INVALID_PERIOD: t('Неверный период оплаты'),
})

/** How a payment is named when its status is asked for. */
export type PaymentReference = { paymentId: number } | { paymentExternalId: string; type: PaymentType }

/** What the customer can pay with, what a period of service costs, and whether a payment has arrived. */
export const usePaymentStore = defineTopicStore('payment', (topic) => {
  const payment = createServiceClient(PaymentServiceHttpClient)
  const recurring = createServiceClient(RecurringServiceHttpClient)
  const currency = createServiceClient(CurrencyServiceHttpClient)
  const onBehalfOf = (token?: string) => (token ? { headers: { Authorization: `Bearer ${token}` } } : {})

  /** A fact of the signed-in account together with the state of its last load. */
  function fact<T>() {
    const value = topic.state<T | null>(() => null)
    const isLoading = topic.state(() => false)
    const error = topic.state<unknown>(() => null)
    const requests = latest()
    topic.onReset(requests.drop)
    async function load(ask: () => Promise<T>) {
      const isNewest = requests.begin()
      isLoading.value = true
      error.value = null
      try {
        const answer = await ask()
        if (isNewest()) value.value = answer
        return answer
      } catch (failure) {
        if (isNewest()) error.value = failure
        throw failure
      } finally {
        if (isNewest()) isLoading.value = false
      }
    }
    return { value, isLoading, error, load }
  }

  const rates = fact<CurrencyRates>()
  const ratesExpiry = topic.state<number | null>(() => null)
  const payers = fact<PaymentPayer[]>()
  const methods = fact<PaymentMethodModel[]>()
  const card = fact<RecurringInfo>()

  /** Unless forced, rates of less than an hour ago are as good as new. */
  async function loadCurrencyRates(force = true) {
    if (!force && rates.value.value && (ratesExpiry.value ?? 0) > Date.now()) return rates.value.value
    const lifetimes = { memoryCacheTtl: CURRENCY_RATES_TTL, storageCacheTtl: CURRENCY_RATES_TTL }
    return rates.load(async () => {
      const reply = await currency.getExchangeRates({}, { clientCacheable: lifetimes, disableCache: force })
      ratesExpiry.value = Date.now() + CURRENCY_RATES_TTL
      return toRates(reply.rate)
    })
  }

  /** With another account's session token: that account's payers, which are not kept. */
  function loadPayers(token?: string) {
    const options = { ...noCacheOptions(), timeout: PAYMENT_REQUEST_TIMEOUT, ...onBehalfOf(token) }
    const ask = async () => mapPayers(await payment.getPayers({}, options))
    return token ? ask() : payers.load(ask)
  }

  /** With another account's login: how that account can be paid for; not kept. */
  function loadPaymentMethods(customerLogin?: string) {
    const ask = async () => {
      const message = customerLogin ? { customer_identifier: customerLogin } : {}
      const { method = [] } = await payment.getMethods(message, noCacheOptions())
      return adjustPaymentMethods(method).map((entry) => mapPaymentMethod(entry, t))
    }
    return customerLogin ? ask() : methods.load(ask)
  }

  const loadRecurringInfo = () =>
    card.load(async () =>
      toRecurringInfo(await recurring.getInfo({}, { ...noCacheOptions(), timeout: PAYMENT_REQUEST_TIMEOUT })),
    )

  /** Whether it has worked shows in what is returned. */
  async function unbindRecurring() {
    await recurring.unbind()
    return loadRecurringInfo()
  }

  interface Calculation {
    months?: number[]
    /** Prices of a plan that the account does not have yet, e.g. "optimal_v4". */
    optionTemplate?: string | string[]
    /** Session token of another account. */
    token?: string
  }
  async function calculatePaymentPeriods({ months, optionTemplate, token }: Calculation = {}) {
    const templates = [optionTemplate ?? []].flat().filter(Boolean)
    const { success, error } = await payment.calculate(
      { months: months ?? DEFAULT_PAYMENT_MONTHS, ...(templates.length > 0 && { option_template: templates }) },
      { ...noInvalidateOptions(), timeout: PAYMENT_REQUEST_TIMEOUT, ...onBehalfOf(token) },
    )
    if (success) return (success.period ?? []).map(mapPaymentPeriod)
    const message = error && calculateMessages()[error.code]
    throw createNamedError({ name: 'CalculateError', code: error?.code, message })
  }

  async function getPaymentStatus(reference: PaymentReference) {
    const message =
      'paymentId' in reference
        ? { by_payment_id: { payment_id: reference.paymentId } }
        : { by_external_id: { external_id: reference.paymentExternalId, type: reference.type } }
    const { status } = await payment.getStatus(message, noInvalidateOptions())
    if (status === 'CONFIRMED') return PaymentStatus.Confirmed
    return status === 'CANCELED' ? PaymentStatus.Canceled : PaymentStatus.NotConfirmed
  }

  return {
    currencyRates: rates.value,
    currencyRatesLoading: rates.isLoading,
    currencyRatesError: rates.error,
    payers: payers.value,
    payersLoading: payers.isLoading,
    payersError: payers.error,
    paymentMethods: methods.value,
    paymentMethodsLoading: methods.isLoading,
    paymentMethodsError: methods.error,
    recurringInfo: card.value,
    recurringInfoLoading: card.isLoading,
    recurringInfoError: card.error,
    loadCurrencyRates,
    loadPayers,
    loadPaymentMethods,
    loadRecurringInfo,
    unbindRecurring,
    calculatePaymentPeriods,
    getPaymentStatus,
  }
})
