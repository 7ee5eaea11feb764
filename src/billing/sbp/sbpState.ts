/** Why a payment amount is refused. */
export enum PaymentAmountError {
  MinAmount,
  MaxAmount,
  External,
  /** No whole number. */
  Format,
}

/** What there is to show of a payment by QR code. */
export interface SbpState {
  isLoading: boolean
  /** Picture and link; both empty unless they can be paid with. */
  qrImg: string
  qrLink: string
  /** Another one stood here for long enough to be scanned, and can still be paid. */
  hasEarlierCode: boolean
  error: PaymentAmountError | null
  minAmount: number
  maxAmount: number
  /** A fresh code now. */
  createPayment: () => Promise<void>
}
