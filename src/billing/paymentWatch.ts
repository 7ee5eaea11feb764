import { inject, provide, type InjectionKey } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { usePolling } from '@/session/usePolling'
import { PaymentStatus, usePaymentStore, type PaymentReference } from './paymentStore'

interface Watched {
  reference: PaymentReference
  since: number
  onCanceled: () => void
}
interface PaymentWatch {
  add(reference: PaymentReference, onCanceled: () => void): void
  /** Whether one of them has been open for long enough to be paid by now. */
  mayBePaid(): boolean
}

/** In ms. Nobody scans a code and pays it sooner. */
const quickestPayment = 10_000

/**
 * Asks after every payment that was begun on a screen, for as long as the screen lives: the customer may well pay one
 * that is no longer shown. `onPaid` is called once, for the first that arrives.
 */
export function usePaymentWatch(onPaid: () => void, timing: { interval: number; waitsFirst?: boolean }): PaymentWatch {
  const { getPaymentStatus } = usePaymentStore()
  const open = new Set<Watched>()
  let isPaid = false

  const polling = usePolling({
    ...timing,
    ask: (options) =>
      Promise.all(
        [...open].map(async (payment) => ({
          payment,
          status: await getPaymentStatus(payment.reference, options).catch(GlobalErrorHandler.ignoreUnlessThrowable),
        })),
      ),
    apply(answers) {
      isPaid = answers.some(({ status }) => status === PaymentStatus.Confirmed)
      if (isPaid) return onPaid()
      for (const { payment } of answers.filter(({ status }) => status === PaymentStatus.Canceled)) {
        open.delete(payment)
        payment.onCanceled()
      }
    },
    until: () => isPaid || open.size === 0,
  })

  return {
    add(reference, onCanceled) {
      if (isPaid) return
      open.add({ reference, since: Date.now(), onCanceled })
      void polling.start()
    },
    mayBePaid: () => !isPaid && [...open].some(({ since }) => Date.now() - since >= quickestPayment),
  }
}

/** The payment dialog outlives its QR block, and so watches the block's codes itself. */
const key: InjectionKey<PaymentWatch> = Symbol('payment watch')
export const providePaymentWatch = (watch: PaymentWatch) => provide(key, watch)
export const injectPaymentWatch = () => inject(key, undefined)
