/** How much to pay, and in which money. */
import { Currency } from '@/service-definitions/payment.v1'
import { roundUp } from '@/uikit/formatters'
import type { CurrencyRates } from './paymentModels'

const minAmount = 10

/** The smallest payment, in the method's currency. */
export const getMinAmount = (currency?: Currency | null) => (currency === Currency.KZT ? 100 : minAmount)

/** What a service asks for, in roubles: its price, or the balance that must be there. */
export interface NeededMoney {
  cost?: number
  neededBalance?: number
}

/** The payment to offer: whole roubles, never less than is needed. */
export const getNeededAmount = ({ cost, neededBalance = 0 }: NeededMoney, balance: number) =>
  Math.max(minAmount, roundUp(cost ?? neededBalance - balance, 0))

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
