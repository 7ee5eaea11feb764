import { onBeforeUnmount, onMounted } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { latest } from '@/core/async/latest'
import { originOf, settings } from '@/config'
import { sleep } from '@/uikit/utilities'
import { PaymentStatus, usePaymentStore } from '../paymentStore'

const pause = 5_000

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
 * Waits for a payment to be credited. The back end and the gateway may both end the wait, or the customer may leave it:
 * the first one wins, and `finish` is called at most once for each payment.
 */
export function useCrediting(finish: (isPaid: boolean) => void) {
  const { getPaymentStatus } = usePaymentStore()
  const waits = latest()
  let awaited = 0

  function stop() {
    awaited = 0
    waits.drop()
  }
  function end(isPaid: boolean) {
    stop()
    finish(isPaid)
  }

  async function wait(paymentId: number) {
    const isCurrent = waits.begin()
    awaited = paymentId
    while (isCurrent()) {
      const status = await getPaymentStatus({ paymentId }).catch((error: unknown) => {
        if (GlobalErrorHandler.isThrowable(error)) throw error
      })
      if (!isCurrent()) return
      if (status === PaymentStatus.Confirmed || status === PaymentStatus.Canceled)
        return end(status === PaymentStatus.Confirmed)
      await sleep(pause)
    }
  }

  /** Only failures: that the money is there is for the back end to say. */
  function hear({ origin, data }: MessageEvent) {
    if (!awaited || origin !== originOf(settings.paymentReturnOrigin)) return
    const { name, paymentId, status } = parseReport(data)
    if (name === 'pay-gateway-complete' && Number(paymentId) === awaited && status === 'error') end(false)
  }
  onMounted(() => window.addEventListener('message', hear))
  onBeforeUnmount(() => {
    window.removeEventListener('message', hear)
    stop()
  })

  return { wait, stop }
}
