/** How much to pay, and in which money. */
import { currentLocale, t } from '@/core/text/i18n'
import { Currency, PaymentType } from '@/service-definitions/payment.v1'
import { readNumber } from '@/uikit/fields/typed'
import { currencySymbol, formatMoney, roundUp } from '@/uikit/text/formatters'
import { getMaxAmountInCurrency, type CurrencyRates, type PaymentMethodModel } from './paymentModels'

const minAmount = 10

/** The smallest payment, in the method's currency. */
export const getMinAmount = (currency?: Currency | null) => (currency === Currency.KZT ? 100 : minAmount)

/** What a service asks for, in roubles. */
interface NeededMoney {
  /** To be paid as it is. */
  cost?: number
  /** What the balance has to hold. */
  neededBalance?: number
}

/** The payment to offer: whole roubles, never less than is needed. */
export function getNeededAmount({ cost, neededBalance = 0 }: NeededMoney, balance: number) {
  const missing = neededBalance - balance
  // The back end has called the balance too low. If ours seems to cover the price, then ours is wrong.
  return Math.max(minAmount, roundUp(cost ?? (missing > 0 ? missing : neededBalance), 0))
}

/** What the balance reaches once the cost is paid in, less a kopeck: such sums come out a hair above what the back end tells. */
export const balanceAfter = (balance: number, cost: number) => balance + cost - 0.01

/** The balance with which the order can be paid. Undefined when the balance that we know would cover it already. */
export function getSufficientBalance({ cost, neededBalance = 0 }: NeededMoney, balance: number | undefined) {
  if (balance === undefined) return undefined
  const sufficient = cost === undefined ? neededBalance : balanceAfter(balance, cost)
  return sufficient > balance ? sufficient : undefined
}

/** Roubles as the same money of another currency; nothing while its rate isn't known: a guess would charge a wrong sum. */
export function convertRoubles(
  roubles: number,
  currency: Currency | null,
  rates: CurrencyRates | null,
  fraction = 0,
): number | undefined {
  if (!currency || currency === Currency.RUB) return roubles
  const rate = rates?.[currency]
  return rate ? roundUp(roubles / rate, fraction) : undefined
}

/** Bills are paid to the kopeck, everything else in whole units. */
export const getAmountFraction = ({ type }: Pick<PaymentMethodModel, 'type'>) => (type === PaymentType.BILL ? 2 : 0)

/** The price of some months, as this method takes it. */
export const getPeriodAmount = (amount: number | null, method: Pick<PaymentMethodModel, 'type'>) =>
  roundUp(amount ?? 0, getAmountFraction(method))

/** A typed sum, to the kopeck: "1 500,00" is 1500. NaN for what is none. */
export const readAmount = (typed: unknown) => (typeof typed === 'number' ? typed : (readNumber(typed, 2) ?? NaN))

/** A price pasted from the panel is in roubles: its number alone would be charged as so many hryvnias. */
const roubleMark = /[₽р]/ // ru only

/** The rule for a typed amount: true or what is wrong with it. */
export function checkAmount(
  value: unknown,
  method: Pick<PaymentMethodModel, 'type'>,
  currency: Currency | null,
  rates?: CurrencyRates | null,
): true | string {
  if (currency && currency !== Currency.RUB && roubleMark.test(String(value)))
    return t('Укажите сумму в {0}', [currencySymbol(currency)])
  const amount = readAmount(value)
  if (getAmountFraction(method)) {
    if (Number.isNaN(amount)) return t('Введите сумму в формате 0.00')
  } else if (!Number.isInteger(amount)) return t('Допускаются только целые числа')
  const show = (limit: number) => formatMoney(limit, currency ?? Currency.RUB, { fraction: 0, locale: currentLocale() })
  const [min, max] = [getMinAmount(currency), getMaxAmountInCurrency(currency, rates)]
  if (amount < min) return t('Минимальный размер платежа - {0}', [show(min)])
  return amount <= max || t('Максимальный размер платежа - {0}', [show(max)])
}
