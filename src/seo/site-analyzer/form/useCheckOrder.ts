import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { isReadInTime, useOrder } from '@/billing'
import { isRefusal } from '@/core/errors/refusals'
import { warn, warnOfAnything } from '@/seo'
import { usePresence } from '@/uikit/actions/usePresence'
import { useRunning } from '@/uikit/actions/useRunning'
import { useDialog } from '@/uikit/dialogs/useDialog'
import { useSiteAnalyzerStore, type CheckOrder } from '../analyzerStore'
import { historyPath } from '../paths'
import ConfirmationModal from './CloudservicesSiteAnalyzerIndexConfirmationModal.vue'

interface CheckForm {
  /** Puts the message under the address; false when the field is not on the page. */
  refuse: (message: string) => boolean
  /** The check runs. */
  started: () => void
}

/** The way from a filled form to a running check. Money is never spent, nor a schedule set, without a question. */
export function useCheckOrder(form: CheckForm) {
  const route = useRoute()
  const router = useRouter()
  const store = useSiteAnalyzerStore()
  const dialog = useDialog()
  const presence = usePresence()
  const preparing = useRunning()
  let wanted: CheckOrder

  const rate = computed(() => (store.billing.isLoaded ? store.billingSummary.domain_analysis_rate : undefined))
  /** What a check takes at once. */
  const charge = computed(() => (store.billingSummary.remaining_free_domain_checks > 0 ? 0 : rate.value))
  const order = useOrder({
    request: () => wanted,
    price: () => ({ now: charge.value, ...(wanted.interval !== 'NOT_SPECIFIED' && { each: rate.value }) }),
    toPay: () => ({ neededBalance: rate.value }),
    reloadPrice: () => store.billing.ensureFresh(),
    async send(request) {
      const domainId = await store.run(request)
      form.started() // also for a customer who has gone to another tab meanwhile
      void store.billing.refresh()
      return domainId
    },
    accepted(domainId) {
      const { url: _url, create: _create, ...query } = route.query
      return router.push({ path: historyPath(domainId), query })
    },
  })

  function tell(error: unknown) {
    if (!isRefusal(error) || !error.field) warnOfAnything(error)
    else if (!presence.isHere() || !form.refuse(error.message)) warn(error.message)
  }

  async function place() {
    if (await order.place().catch(tell)) order.reset()
  }

  /** Another tab may have used the last free check since the price was read. */
  const hasFreeCheck = async () => (await isReadInTime(store.billing.load)) && charge.value === 0

  const isBusy = computed(() => preparing.isRunning.value || order.isLocked)

  async function start(request: CheckOrder) {
    if (isBusy.value || dialog.isOpen) return
    const hasStayed = presence.begin()
    async function prepare() {
      wanted = request
      if ((await hasFreeCheck()) && request.interval === 'NOT_SPECIFIED') return hasStayed() && place()
      if (hasStayed()) await store.validate(request.url)
      if (hasStayed()) dialog.open(ConfirmationModal, { order: request, onConfirm: confirmOnce() })
    }
    await preparing.run(prepare).catch(tell)
  }

  /** The dialog takes presses while it fades out. */
  function confirmOnce() {
    let placed: Promise<void> | undefined
    return () => (placed ??= place())
  }

  return { dialog, isBusy, start }
}
