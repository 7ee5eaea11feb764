/** Money on its way to an account: begun by the panel, paid or given up at the gateway, credited some seconds later. */
import { randomUUID } from 'node:crypto'
import type { Currency, PaymentSource, PaymentStatusName, PaymentType } from '@/service-definitions/payment.v1'
import { money } from './customer'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId, worldState, type World } from '../server/world'

export interface Payment {
  readonly id: number
  /** The gateway's own id of the payment; whoever knows it may pay. */
  readonly key: string
  readonly type: PaymentType
  readonly amount: number
  readonly currency: Currency
  /** Whose balance it raises. */
  readonly recipient: World
  readonly source: PaymentSource
  readonly returnUrl?: string
  status: PaymentStatusName
  /** The customer has paid or given up; the bank takes its time. */
  isDecided: boolean
}

/** Roubles for one unit. */
export const exchangeRates: Record<Exclude<Currency, 'RUB'>, number> = { UAH: 2.5, USD: 92.5, EUR: 100.4, KZT: 0.18 }
export const toRoubles = (amount: number, currency: Currency) =>
  Math.round(amount * (currency === 'RUB' ? 1 : exchangeRates[currency]) * 100) / 100

const payments = new Map<string, Payment>()
const own = worldState<Payment[]>(() => [])

export function beginPayment(payer: World, order: Omit<Payment, 'id' | 'key' | 'status' | 'isDecided'>): Payment {
  const payment: Payment = { ...order, id: nextId(), key: randomUUID(), status: 'NOT_COFIRMED', isDecided: false }
  payments.set(payment.key, payment)
  own(payer).push(payment)
  return payment
}

export const paymentByKey = (key: unknown) => payments.get(String(key))
export const paymentsOf = (payer: World): readonly Payment[] => own(payer)

export function confirmPayment(payment: Payment) {
  if (payment.status !== 'NOT_COFIRMED') return
  payment.isDecided = true
  payment.status = 'CONFIRMED'
  const sums = money(payment.recipient)
  const roubles = toRoubles(payment.amount, payment.currency)
  sums.balance = Math.round((sums.balance + roubles) * 100) / 100
  // What was given on credit is paid back first.
  sums.promised = Math.max(0, sums.promised - roubles)
  sendEvent(payment.recipient, 'customer.cp.cache.generate')
}

/** How long the bank takes. */
const creditingMs = 3_000

/** The customer's answer at the gateway; the first one counts. */
export function decidePayment(payment: Payment, isPaid: boolean) {
  if (payment.isDecided) return
  payment.isDecided = true
  if (isPaid) startJob(payment.recipient, creditingMs, () => confirmPayment(payment))
  else payment.status = 'CANCELED'
}
