import { inject, onBeforeUnmount, provide, type InjectionKey } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { forgetNoted, noteForReload, onceSeen, takeNoted } from '@/session/droppedPage'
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
/** In ms. Who loads the page anew after that has not just come from his bank. */
const longestAbsence = 3_600_000

interface Timing {
  interval: number
  waitsFirst?: boolean
  /** Goes on when the page is loaded anew. */
  outlastsPage?: boolean
}

/**
 * Asks after every payment that was begun on a screen, for as long as the screen lives: the customer may well pay one
 * that is no longer shown. `onPaid` is called once, for the first that arrives.
 */
export function usePaymentWatch(onPaid: () => void, { interval, waitsFirst, outlastsPage }: Timing): PaymentWatch {
  const { getPaymentStatus } = usePaymentStore()
  const open = new Set<Watched>()
  let isPaid = false

  type Kept = Pick<Watched, 'reference' | 'since'>
  const keep = () =>
    outlastsPage &&
    noteForReload(
      'payments',
      [...open].map(({ reference, since }): Kept => ({ reference, since })),
    )
  if (outlastsPage) {
    const kept = takeNoted<Kept[]>('payments')?.filter(({ since }) => Date.now() - since < longestAbsence) ?? []
    for (const payment of kept) open.add({ ...payment, onCanceled: () => {} })
    keep() // it may be loaded anew before any answer comes
    onBeforeUnmount(() => onceSeen(() => forgetNoted('payments')))
  }

  const polling = usePolling({
    interval,
    waitsFirst: waitsFirst && !open.size,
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
      keep()
    },
    until: () => isPaid || open.size === 0,
  })

  return {
    add(reference, onCanceled) {
      if (isPaid) return
      open.add({ reference, since: Date.now(), onCanceled })
      keep()
      void polling.start()
    },
    mayBePaid: () => !isPaid && [...open].some(({ since }) => Date.now() - since >= quickestPayment),
  }
}

/** The payment dialog outlives its QR block, and so watches the block's codes itself. */
const key: InjectionKey<PaymentWatch> = Symbol('payment watch')
export const providePaymentWatch = (watch: PaymentWatch) => provide(key, watch)
export const injectPaymentWatch = () => inject(key, undefined)
