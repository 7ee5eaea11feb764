import { createServiceClient } from '@/core/transport/clients'
import { accept, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import {
  PaymentServiceHttpClient,
  PaymentSource,
  type AccountType,
  type CreatePaymentErrorCode,
  type CreatePaymentRequest,
  type Currency,
  type PaymentLocation,
  type RecurringPeriod,
  type YandexWay,
} from '@/service-definitions/payment.v1'
import { defineTopicStore } from '@/session/topicStore'
import { readAmount } from './amounts'

/** The bank behind a payment by QR code. */
export enum PaykeeperBank {
  Otkritie,
  Alfa,
}

/** What the screens know of a payment; each kind reads its own fields. */
export interface CreatePaymentModel {
  /** In `currency`. */
  amount?: number | string
  accountType?: AccountType | null
  currency?: Currency | null
  /** Login of the account to be topped up; empty: the own one. */
  recipient?: string
  source?: PaymentSource
  /** Where the gateway sends the customer back to. */
  returnUrl?: string
  way?: YandexWay
  period?: RecurringPeriod
  address?: string
  name?: string
  repeatInMonths?: number
  bank?: PaykeeperBank
}

const refusals = (): RefusalTable<CreatePaymentErrorCode> => ({
  INVALID_AMOUNT: t('Неправильная сумма'),
  INVALID_PERIOD: t('Неверный период оплаты'),
  UNAVAILABLE_ACCOUNT_TYPE: t('Данный метод оплаты недоступен. Воспользуйтесь другим методом'),
  UNAVAILABLE_METHOD: t('Данный метод оплаты недоступен. Воспользуйтесь другим методом'),
  LINKED_CARD_CHARGING_FAILED: t(
    'Не удалось завершить оплату привязанной картой. Выберите другой способ оплаты или обратитесь в поддержку',
  ),
  LINKED_CARD_OUT_OF_LIMIT: t(
    'Превышен лимит списания средств с привязанной карты. Выберите другой способ оплаты или обратитесь в поддержку',
  ),
})

const common = (model: CreatePaymentModel): CreatePaymentRequest => ({
  amount: readAmount(model.amount ?? 0),
  account_type: model.accountType ?? null,
  currency: model.currency ?? null,
  customer_identifier: model.recipient || null,
  source: model.source ?? PaymentSource.CP_PAY,
})

/** In ms. Gateways take their time, but nobody can close the form meanwhile. */
const longestCreation = 40_000

/** Begins a payment of one kind and tells where the customer goes to pay. */
export const usePaymentCreateStore = defineTopicStore('payment-create', () => {
  const payment = createServiceClient(PaymentServiceHttpClient)

  function create(request: CreatePaymentRequest): Promise<PaymentLocation> {
    const reads = !request.linked_card && !request.bill // without an answer only a card is charged, or a bill issued
    const created = payment.create(request, { timeout: longestCreation, reads, invalidateCache: true })
    return accept(created, 'location', refusals())
  }

  return {
    createBillPayment: (model: CreatePaymentModel) =>
      create({ ...common(model), bill: { repeat_in_months: model.repeatInMonths ?? null } }),

    createReceiptPayment: (model: CreatePaymentModel) =>
      create({
        ...common(model),
        receipt: {
          address: model.address ?? null,
          name: model.name ?? null,
          repeat_in_months: model.repeatInMonths ?? null,
        },
      }),

    createPaykeeperPayment: (model: CreatePaymentModel) =>
      create({ ...common(model), [model.bank === PaykeeperBank.Alfa ? 'paykeeper_alfa' : 'paykeeper']: {} }),

    createRobokassaPayment: (model: CreatePaymentModel) =>
      create({ ...common(model), robokassa: { return_url: model.returnUrl ?? null } }),

    createPayselectionPayment: (model: CreatePaymentModel) =>
      create({
        ...common(model),
        payselection: { period: model.period ?? null, return_url: model.returnUrl ?? null },
      }),

    createLinkedCardPayment: (model: CreatePaymentModel) => create({ ...common(model), linked_card: {} }),

    /** This gateway takes a missing value for an unknown one: what is not there stays out. */
    createYandexPayment: ({
      amount,
      accountType,
      currency,
      recipient,
      source,
      way,
      period,
      returnUrl,
    }: CreatePaymentModel) =>
      create({
        amount: readAmount(amount),
        account_type: accountType ?? undefined,
        currency: currency ?? undefined,
        customer_identifier: recipient || undefined,
        source: source ?? PaymentSource.CP_PAY,
        yandex: { way, period, return_url: returnUrl },
      }),
  }
})
