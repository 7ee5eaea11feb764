import { useEventListener } from '@vueuse/core'
import { originOf, settings } from '@/config'
import { providePaymentWatch, usePaymentWatch } from '../paymentWatch'

/** What the gateway's last page says to the panel. */
interface GatewayReport {
  name?: string
  paymentId?: number | string
  status?: string
}
function parseReport(data: unknown): GatewayReport {
  try {
    return (JSON.parse(String(data)) as GatewayReport | null) ?? {}
  } catch {
    return {}
  }
}

/**
 * Waits for the dialog's money. Whichever of its payments arrives ends the wait well, also one that the customer has
 * given up on; only the payment that he is waiting for can end it badly.
 */
export function useCrediting(finish: (isPaid: boolean) => void) {
  let awaited: number | undefined
  const leave = () => void (awaited = undefined)
  function end(isPaid: boolean) {
    leave()
    finish(isPaid)
  }
  const fail = (paymentId: number) => paymentId === awaited && end(false)

  const payments = usePaymentWatch(() => end(true), { interval: 5_000 })
  providePaymentWatch(payments)

  function wait(paymentId: number, onCanceled?: () => void) {
    awaited = paymentId
    payments.add({ paymentId }, () => {
      onCanceled?.()
      fail(paymentId)
    })
  }

  // Only failures: that the money is there is for the back end to say.
  useEventListener(window, 'message', ({ origin, data }) => {
    if (origin !== originOf(settings.paymentReturnOrigin)) return
    const { name, paymentId, status } = parseReport(data)
    if (name !== 'pay-gateway-complete' || status !== 'error') return
    fail(Number(paymentId))
    payments.look() // or the customer is warned of a payment that he has just cancelled
  })

  return { wait, leave, mayBePaid: payments.mayBePaid }
}
