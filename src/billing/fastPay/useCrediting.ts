import { useEventListener } from '@vueuse/core'
import { onBeforeUnmount, watch } from 'vue'
import { originOf, settings } from '@/config'
import { getStorageItem, setStorageItem, StorageTag } from '@/core/storage/storage'
import { useCustomerStore } from '@/session/customer'
import { providePaymentWatch, usePaymentWatch, type BegunPayment } from '../paymentWatch'
import { useChargeStore } from './useChargeDoubt'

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

const nameOf = ({ reference }: BegunPayment) => JSON.stringify(reference)
const prefix = 'pay'
/** In s. */
const longestCrediting = 3_600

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

  let key = ''
  const readOpen = async () => (await getStorageItem<BegunPayment[]>(key, prefix)) ?? []
  const own = new Set<string>()
  watch(
    payments.begun,
    async (begun) => {
      for (const payment of begun) own.add(nameOf(payment))
      const ofOtherTabs = (await readOpen()).filter((payment) => !own.has(nameOf(payment)))
      const options = { lifetime: longestCrediting, tags: [StorageTag.KEPT] }
      setStorageItem(key, [...ofOtherTabs, ...begun], prefix, options)
    },
    { flush: 'sync' }, // the dialog may close with the payment that ends
  )
  const closed = new Promise<void>((resolve) => onBeforeUnmount(resolve))
  /**
   * When dialogs in two tabs wait for the same payment, only the first one may send its order: it holds the browser's lock.
   */
  const isFirst = () =>
    new Promise<boolean>((resolve) => {
      function hold(lock: Lock | null) {
        resolve(Boolean(lock))
        return lock && closed
      }
      if (navigator.locks) navigator.locks.request(key, { ifAvailable: true }, hold).catch(() => resolve(true))
      else resolve(true)
    })
  /**
   * Follows payments that were begun in a dialog closed since, before a reload or in another tab: their money may yet come.
   */
  async function recall(recipient: string, onPaid: (mayOrder: boolean) => void) {
    const login = useCustomerStore().customer.getLogin()
    key = `payments-${login}-${recipient || login}`
    const mayOrder = await isFirst()
    await payments.recall(await readOpen(), (payment, isPaid) => {
      useChargeStore().forgetEnded(recipient, payment)
      if (isPaid) onPaid(mayOrder)
    })
  }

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

  return { recall, wait, leave, mayBePaid: payments.mayBePaid }
}
