import { useEventListener, useTimestamp } from '@vueuse/core'
import { inject, onBeforeUnmount, provide, shallowReactive, watch, type InjectionKey } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { leaveNote, takeNote } from '@/session/pageNotes'
import { usePolling } from '@/session/usePolling'
import { PaymentStatus, usePaymentStore, type PaymentReference } from './paymentStore'

export interface BegunPayment {
  reference: PaymentReference
  since: number
}
interface Watched extends BegunPayment {
  onEnded?: (isPaid: boolean) => void
  /** Begun on an earlier page or in a closed dialog, whose order no longer waits for the money. */
  isEarlier?: boolean
}
export interface PaymentWatch {
  add(reference: PaymentReference, onCanceled: () => void): void
  /** Asks at once, not only after the interval. */
  look(): void
  /** All that may still arrive. */
  begun(): BegunPayment[]
  /**
   * Follows payments that were begun on an earlier screen; until they end the customer is warned. Waits for the first
   * answer, if it comes soon.
   */
  recall(payments: BegunPayment[], onEnded: (reference: PaymentReference, isPaid: boolean) => void): Promise<unknown>
  /** Whether one of them, or of these alone, has been open for long enough to be paid by now. */
  mayBePaid(kind?: 'gateway' | 'code'): boolean
}

/** In ms. Nobody scans a code and pays it sooner. */
const quickestPayment = 10_000
/** In ms. What was begun earlier than that is no longer on its way from the bank. */
const longestAbsence = 3_600_000
const isRecent = ({ since }: BegunPayment) => Date.now() - since < longestAbsence
const isCode = ({ reference }: BegunPayment) => 'paymentExternalId' in reference

interface Timing {
  interval: number
  /** Payments are remembered and watched on after a reload of the page. */
  outlastsPage?: boolean
}

/**
 * Asks after every payment that was begun on a screen, for as long as the screen lives: the customer may well pay one
 * that is no longer shown. `onPaid` is called once, for the first that arrives.
 */
export function usePaymentWatch(onPaid: () => void, { interval, outlastsPage }: Timing): PaymentWatch {
  const { getPaymentStatus } = usePaymentStore()
  const open = shallowReactive(new Set<Watched>())
  const begun = (): BegunPayment[] => [...open]
  const now = useTimestamp({ interval: 1_000 })
  let isPaid = false

  // Nobody has scanned a code that he has closed at once, unless its link took him to his bank. A bank's window stays open.
  let hasLeft = false
  useEventListener(document, 'visibilitychange', () => (hasLeft = true))
  onBeforeUnmount(() => {
    if (hasLeft) return
    for (const payment of open)
      if (isCode(payment) && Date.now() - payment.since < quickestPayment) open.delete(payment)
  })

  const polling = usePolling({
    interval,
    ask: (options) =>
      Promise.all(
        [...open].map(async (payment) => ({
          payment,
          status: await getPaymentStatus(payment.reference, options).catch(GlobalErrorHandler.ignoreUnlessThrowable),
        })),
      ),
    apply(answers) {
      const ended = answers.filter(({ status }) => status !== undefined && status !== PaymentStatus.NotConfirmed)
      for (const { payment } of ended) open.delete(payment)
      isPaid = ended.some(({ payment, status }) => status === PaymentStatus.Confirmed && !payment.isEarlier)
      if (isPaid) return onPaid()
      for (const { payment, status } of ended) payment.onEnded?.(status === PaymentStatus.Confirmed)
    },
    until: () => isPaid || open.size === 0,
  })

  if (outlastsPage) {
    let isHere = true
    let forget: (() => void) | undefined
    void takeNote<BegunPayment[]>('payments').then((payments = []) => {
      for (const payment of payments.filter(isRecent)) open.add(payment)
      if (isHere && open.size) void polling.start()
    })
    watch(begun, (payments) => (forget = leaveNote('payments', payments, () => isHere, longestAbsence / 1000)))
    onBeforeUnmount(() => {
      isHere = false
      forget?.()
    })
  }

  return {
    add(reference, onCanceled) {
      if (isPaid) return
      open.add({ reference, since: Date.now(), onEnded: onCanceled })
      void polling.start()
    },
    look: () => void (isPaid || polling.start()),
    begun,
    async recall(payments, onEnded) {
      for (const { reference, since } of payments.filter(isRecent))
        open.add({ reference, since, isEarlier: true, onEnded: (isPaid) => onEnded(reference, isPaid) })
      if (open.size) await ifSoon(polling.start())
    },
    mayBePaid: (kind) =>
      !isPaid &&
      begun().some(
        (payment) =>
          now.value - payment.since >= quickestPayment && (!kind || kind === (isCode(payment) ? 'code' : 'gateway')),
      ),
  }
}

/** The payment dialog outlives its QR block, and so watches the block's codes itself. */
const key: InjectionKey<PaymentWatch> = Symbol('payment watch')
export const providePaymentWatch = (watch: PaymentWatch) => provide(key, watch)
export const injectPaymentWatch = () => inject(key, undefined)
