import { inject, provide, type InjectionKey } from 'vue'
import type { PaymentMethodModel, PaymentPeriod } from '../paymentModels'

/** What the pages of the payment section share; loaded once for all of them. */
export interface PayData {
  readonly paymentMethods: PaymentMethodModel[]
  readonly paymentPeriods: PaymentPeriod[]
}
const key: InjectionKey<PayData> = Symbol('payment section')

export const providePayData = (data: PayData) => provide(key, data)
export const usePayData = () => inject(key, { paymentMethods: [], paymentPeriods: [] }, false)
