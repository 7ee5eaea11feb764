import { inject, provide, type InjectionKey } from 'vue'
import type { PaymentMethodModel, PaymentPeriod } from '../paymentModels'
import type { RecurringInfo } from '../paymentStore'

/** What the pages of the payment section share; loaded once for all of them. */
interface PayData {
  readonly paymentMethods: PaymentMethodModel[]
  readonly paymentPeriods: PaymentPeriod[]
  /** The card bound for automatic charges, where these are offered. */
  readonly recurringInfo: RecurringInfo | null
}
const key: InjectionKey<PayData> = Symbol('payment section')

export const providePayData = (data: PayData) => provide(key, data)
export const usePayData = () => inject(key, { paymentMethods: [], paymentPeriods: [], recurringInfo: null }, false)
