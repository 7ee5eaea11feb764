import type { PaymentMethodModel, PaymentPeriod } from '../../paymentModels'

/** What the form of every method gets. */
export interface PayTypeFormProps {
  paymentMethod: PaymentMethodModel
  /** Those that can be paid in the method's currency. */
  paymentPeriods: PaymentPeriod[]
  /** Payment by QR code in the same currency, if there is one. */
  paymentMethodPaykeeper?: PaymentMethodModel
}
