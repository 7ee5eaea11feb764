import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { orDoubt } from '@/core/changes/outcome'
import { accept, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { noCacheOptions } from '@/core/transport/requestPresets'
import { InfoServiceHttpClient } from '@/service-definitions/customerProtected.v1'
import {
  CurrencyServiceHttpClient,
  PaymentServiceHttpClient,
  RecurringServiceHttpClient,
  PaymentType,
  type CalculateErrorCode,
  type ExchangeRate,
  type RecurringPeriod,
  type RecurringResponse,
} from '@/service-definitions/payment.v1'
import type { RequestOptions } from '@/service-definitions/request'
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

const calculateRefusals = (): RefusalTable<CalculateErrorCode> => ({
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
  const slow = { timeout: PAYMENT_REQUEST_TIMEOUT }

  const ratesExpiry = topic.state(() => 0)
  const rates = topic.resource<CurrencyRates | null>({
    empty: () => null,
    async read({ signal }) {
      const clientCacheable = { memoryCacheTtl: CURRENCY_RATES_TTL, storageCacheTtl: CURRENCY_RATES_TTL }
      // Only the first ones may be those of an earlier visit.
      const reply = await currency.getExchangeRates(
        {},
        { signal, clientCacheable, disableCache: ratesExpiry.value > 0 },
      )
      ratesExpiry.value = Date.now() + CURRENCY_RATES_TTL
      return toRates(reply.rate)
    },
  })
  /** Unless forced, rates of less than an hour ago are as good as new. */
  const loadCurrencyRates = (force = true) => (force || ratesExpiry.value <= Date.now() ? rates.load() : rates.ensure())

  const readPayers = async (options: RequestOptions) => mapPayers(await payment.getPayers({}, { ...options, ...slow }))
  const payers = topic.resource({ empty: (): PaymentPayer[] => [], read: readPayers })
  /** With another account's session token: that account's payers, which are not kept. */
  const loadPayers = (token?: string) =>
    token ? readPayers({ ...noCacheOptions(), ...onBehalfOf(token) }) : payers.load()

  /** Another account's, in roubles. */
  async function readBalance(token: string) {
    const { balance } = await createServiceClient(InfoServiceHttpClient).getBalance(undefined, {
      ...noCacheOptions(),
      ...onBehalfOf(token),
    })
    return Number(balance ?? 0)
  }

  async function readMethods(options: RequestOptions, message = {}) {
    const { method = [] } = await payment.getMethods(message, options)
    return adjustPaymentMethods(method).map((entry) => mapPaymentMethod(entry, t))
  }
  const methods = topic.resource({ empty: (): PaymentMethodModel[] => [], read: (options) => readMethods(options) })
  /** With another account's login: how that account can be paid for; not kept. */
  const loadPaymentMethods = (customerLogin?: string) =>
    customerLogin ? readMethods(noCacheOptions(), { customer_identifier: customerLogin }) : methods.load()

  const card = topic.resource<RecurringInfo | null>({
    empty: () => null,
    read: async (options) => toRecurringInfo(await recurring.getInfo({}, { ...options, ...slow })),
  })

  /** The back end reports no refusal: the returned state tells whether the card is unbound. The methods may lag behind it. */
  const unbindRecurring = () =>
    methods.change(
      async () => {
        await card.change(() => recurring.unbind(), { reload: false })
        return card.load().catch(orDoubt())
      },
      { show: (list, info) => (info?.isBinded ? list : list.filter(({ type }) => type !== PaymentType.LINKED_CARD)) },
    )

  interface Calculation {
    months?: number[]
    /** Prices of a plan that the account does not have yet, e.g. "optimal_v4". */
    optionTemplate?: string | string[]
    /** Session token of another account. */
    token?: string
  }
  async function calculatePaymentPeriods({ months, optionTemplate, token }: Calculation = {}) {
    const templates = [optionTemplate ?? []].flat().filter(Boolean)
    const calculation = payment.calculate(
      { months: months ?? DEFAULT_PAYMENT_MONTHS, ...(templates.length > 0 && { option_template: templates }) },
      { ...slow, ...onBehalfOf(token) },
    )
    const { period } = await accept(calculation, 'success', calculateRefusals())
    return (period ?? []).map(mapPaymentPeriod)
  }

  async function getPaymentStatus(reference: PaymentReference, options?: RequestOptions) {
    const message =
      'paymentId' in reference
        ? { by_payment_id: { payment_id: reference.paymentId } }
        : { by_external_id: { external_id: reference.paymentExternalId, type: reference.type } }
    const { status } = await payment.getStatus(message, options)
    if (status === 'CONFIRMED') return PaymentStatus.Confirmed
    return status === 'CANCELED' ? PaymentStatus.Canceled : PaymentStatus.NotConfirmed
  }

  return {
    currencyRates: computed(() => rates.data),
    payers: computed(() => payers.data),
    paymentMethods: computed(() => methods.data),
    recurringInfo: computed(() => card.data),
    loadCurrencyRates,
    loadPayers,
    readBalance,
    loadPaymentMethods,
    loadRecurringInfo: () => card.load(),
    unbindRecurring,
    calculatePaymentPeriods,
    getPaymentStatus,
  }
})
