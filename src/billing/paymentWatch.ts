import { useTimestamp } from '@vueuse/core'
import { inject, onBeforeUnmount, provide, shallowReactive, watch, type InjectionKey } from 'vue'
import { ifSoon } from '@/core/async/ifSoon'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { forgetNoted, noteForReload, onceSeen, takeNoted } from '@/session/droppedPage'
import { usePolling } from '@/session/usePolling'
import { PaymentStatus, usePaymentStore, type PaymentReference } from './paymentStore'

export interface BegunPayment {
  reference: PaymentReference
  since: number
}
interface Watched extends BegunPayment {
  onCanceled?: () => void
}
interface PaymentWatch {
  add(reference: PaymentReference, onCanceled: () => void): void
  /** Asks at once, not only after the interval. */
  look(): void
  /** All that may still arrive. */
  begun(): BegunPayment[]
  /** Of these, begun on an earlier screen, the customer is only warned: what their money was for is no longer waiting. */
  recall(payments: BegunPayment[]): Promise<void>
  /** Whether one of them, or of these alone, has been open for long enough to be paid by now. */
  mayBePaid(kind?: 'gateway' | 'code'): boolean
}

/** In ms. Nobody scans a code and pays it sooner. */
const quickestPayment = 10_000
/** In ms. Who loads the page anew after that has not just come from his bank. */
const longestAbsence = 3_600_000
const isRecent = ({ since }: BegunPayment) => Date.now() - since < longestAbsence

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
  const earlier = shallowReactive<BegunPayment[]>([])
  const open = shallowReactive(new Set<Watched>())
  const begun = (): BegunPayment[] => [...earlier, ...open]
  const now = useTimestamp({ interval: 1_000 })
  let isPaid = false

  if (outlastsPage) {
    for (const payment of takeNoted<BegunPayment[]>('payments')?.filter(isRecent) ?? []) open.add(payment)
    watch(begun, (payments) => noteForReload('payments', payments), { immediate: true })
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
        payment.onCanceled?.()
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
    look: () => void (isPaid || polling.start()),
    begun,
    async recall(payments) {
      const recent = payments.filter(isRecent)
      const statuses = await Promise.all(
        recent.map(({ reference }) => ifSoon(getPaymentStatus(reference, freshReadOptions()))),
      )
      earlier.push(...recent.filter((_, index) => [undefined, PaymentStatus.NotConfirmed].includes(statuses[index])))
    },
    mayBePaid: (kind) =>
      !isPaid &&
      begun().some(
        ({ reference, since }) =>
          now.value - since >= quickestPayment && (!kind || kind === ('paymentId' in reference ? 'gateway' : 'code')),
      ),
  }
}

/** The payment dialog outlives its QR block, and so watches the block's codes itself. */
const key: InjectionKey<PaymentWatch> = Symbol('payment watch')
export const providePaymentWatch = (watch: PaymentWatch) => provide(key, watch)
export const injectPaymentWatch = () => inject(key, undefined)
