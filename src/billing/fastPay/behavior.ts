import { inject, provide, type InjectionKey } from 'vue'
import type { Currency } from '@/service-definitions/payment.v1'
import type { PaymentMethodModel, PaymentPayer, PaymentPeriod } from '../paymentModels'

/** Something that the balance does not cover, in roubles. */
export interface FastPayService {
  /** What is missing, where the back end says so: it is asked for as it is. */
  cost?: number
  /** What the balance has to hold, such as a price. What is there counts, and so does a debt. */
  neededBalance?: number
  /** Markup of the panel's own. */
  payDescription?: string
}

/** What the payment dialog is opened for. */
export type FastPayBehavior =
  | { service: FastPayService }
  | {
      /** Another account's balance. */
      multiAccount: { /** That account's session token. */ token: string; isVps: boolean }
    }

/** What a payment form knows of the account that gets the money. */
export interface FastPayAccount {
  paymentMethods: PaymentMethodModel[]
  readPayers(): Promise<PaymentPayer[]>
  /** What the services of a linked account cost. None for the own one. */
  readPeriods(): Promise<PaymentPeriod[]>
  /** Login of a linked account; empty: the own one. */
  recipientLogin: string
  /** In roubles; nothing while it is unknown. */
  balance: {
    known(): number | undefined
    read(): Promise<number | undefined>
    /** Whether it was read for this dialog. */
    isFresh: boolean
  }
}

/** The payment that a form has begun; it reports none where the money is there already. */
export interface FastPaySuccess {
  amount: number
  currency: Currency
  /** By this number the payment's status is asked for. */
  paymentId: number | undefined
  /** A linked card is charged at once: once that is confirmed, the dialog closes. */
  skipOtherStages: boolean
}

/** Whether something is bought with the money: the order goes on once it is there. */
const purchaseKey: InjectionKey<boolean> = Symbol('fast payment for a purchase')
export const providePurpose = (isPurchase: boolean) => provide(purchaseKey, isPurchase)
export const useIsPurchase = () => inject(purchaseKey, false)
