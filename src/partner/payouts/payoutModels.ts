import type { RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import type {
  CreatePayoutOrderErrorCode,
  CreatePayoutOrderRequest,
  PaymentSystemSettingsResponse,
  PayoutOrder,
  YandexWallet,
} from '@/service-definitions/partner.v1'
import { readNumber } from '@/uikit/fields/typed'

export type PayoutKind = 'self' | 'referral' | 'bank' | 'yandex'

export interface PayoutDraft {
  kind: PayoutKind
  amount: number
  /** The client's login; empty for the other kinds. */
  referral: string
}

export const payoutPageSize = 30

export const toPayoutRequest = ({ kind, amount, referral }: PayoutDraft): CreatePayoutOrderRequest => ({
  amount,
  [kind]: kind === 'referral' ? { identifier: referral } : {},
})

/**
 * Whether an order of the list may stem from this draft. The provider's own automatic payments never do, and one that was
 * cancelled has paid nobody.
 */
export const isOrderOf = (draft: PayoutDraft, { amount, type = 'BANK', status = 'CANCELLED', data }: PayoutOrder) =>
  amount === draft.amount &&
  type === draft.kind.toUpperCase() &&
  status !== 'CANCELLED' &&
  (data?.referral?.login ?? '') === draft.referral &&
  !data?.self?.auto_payment

export function validatePayoutAmount(value: unknown) {
  const amount = readNumber(value, 2)
  if (amount === undefined && /\d/.test(String(value))) return t('Введите сумму в формате 0.00')
  return Number(amount) > 0 || t('Неверно указана сумма')
}

/** 0.29 × 100 is a hair below 29, and must not lose a kopeck for that. */
export const floorToKopecks = (amount: number) => Math.floor(Number((amount * 100).toPrecision(14))) / 100

/** Pension and medical insurance come on top of what a person earns, the income tax out of it. */
const withContributions = 1.3
const incomeTax = 0.13
/** The wallet system takes 2.8 % on top of what arrives. */
const walletShare = 100 / 102.8

/** What reaches the partner. */
export function payoutAmountOf({ kind, amount }: PayoutDraft, isOrganization: boolean) {
  if (kind === 'self' || kind === 'referral') return amount
  const afterTaxes = isOrganization ? amount : (amount / withContributions) * (1 - incomeTax)
  return floorToKopecks(kind === 'yandex' ? afterTaxes * walletShare : afterTaxes)
}

export const payoutRefusals = (): RefusalTable<CreatePayoutOrderErrorCode> => ({
  NOT_ALLOWED: t('Не удалось совершить выплату. Выплаты данного типа запрещены.'),
  NOT_ENOUGH_BALANCE: t('Не удалось совершить выплату. Недостаточно средств на балансе.'),
  MINIMUM_LIMIT: t(
    'Не удалось совершить выплату. Сумма не должна быть менее установленного лимита для данного типа оплат.',
  ),
  NOT_IDENTIFIED: t('Не удалось совершить выплату. Кошелек не идентифицирован.'),
  ACCOUNT_CLOSE: t('Не удалось совершить выплату. Счет закрыт.'),
  ACCOUNT_BLOCKED: t('Не удалось совершить выплату. Счет в ЮMoney заблокирован. Данная операция для счета запрещена.'),
  UNKNOWN_ACCOUNT: t('Не удалось совершить выплату. Счета с таким идентификатором не существует.'),
  MAX_LIMIT_REACHED: t('Не удалось совершить выплату. Превышено ограничение на единовременно зачисляемую сумму.'),
  MAX_LIMIT_BY_PERIOD_REACHED: t(
    'Не удалось совершить выплату. Превышено ограничение на максимальную сумму зачислений за период времени.',
  ),
  PROCESSING: t('Не удалось совершить выплату. Ошибка запроса зачисления перевода.'),
  ACCOUNT_LIMIT_REACHED: t('Не удалось совершить выплату. Превышен лимит остатка на счете получателя.'),
})

function describeOrder({ self, referral, yandex, webmoney }: PayoutOrder['data'] = {}) {
  if (self?.auto_payment) return t('автоплатеж за хостинг')
  const wallet = yandex ?? webmoney
  if (!referral && !wallet) return ''
  return `${t('перевод на аккаунт')} ${(referral ? referral.login : wallet?.wallet_id) ?? ''}`
}

export function mapPayoutOrder({
  id = 0,
  amount = 0,
  created_at = '',
  status = 'CANCELLED',
  type = 'BANK',
  data,
}: PayoutOrder) {
  const statuses = { PROCESSING: t('в обработке'), DONE: t('выполнен'), CANCELLED: t('отменен') }
  const types = {
    WEBMONEY: t('На кошелек webmoney'),
    SELF: t('На свой аккаунт'),
    REFERRAL: t('Перевод клиенту'),
    BANK: t('Банковский перевод'),
    YANDEX: t('На кошелек ЮMoney'),
  }
  return {
    id,
    amount,
    createdAt: created_at,
    statusIsProcessing: status === 'PROCESSING',
    statusIsCanceled: status === 'CANCELLED',
    statusPretty: statuses[status] ?? '',
    typePretty: types[type] ?? '',
    description: describeOrder(data ?? undefined),
  }
}

export type PayoutOrderView = ReturnType<typeof mapPayoutOrder>

const mapWallet = ({ account = '', status, identified = false }: YandexWallet) => ({
  account,
  statusIsAnonymous: status === 'ANONYMOUS',
  statusIsNamed: status === 'NAMED',
  isFullyIdentified: identified && status === 'IDENTIFIED',
})

export const mapPaymentSettings = ({ bank, yandex }: PaymentSystemSettingsResponse) => ({
  bank: bank ? { minAmount: bank.min_amount ?? 0 } : null,
  yandex: yandex
    ? {
        minAmount: yandex.min_amount ?? 0,
        authUrl: yandex.auth_url ?? '',
        wallet: yandex.wallet ? mapWallet(yandex.wallet) : null,
      }
    : null,
})

export type PaymentSystemSettingsView = ReturnType<typeof mapPaymentSettings>
