import { computed } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { isAbortError } from '@/core/errors/errors'
import { createOnce, failsAs } from '@/core/errors/lostReply'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { clearApiCache } from '@/core/transport/responseCache'
import { PayoutServiceHttpClient } from '@/service-definitions/partner.v1'
import { defineTopicStore } from '@/session/topicStore'
import { toPagination } from '../models'
import { fresh, usePartnerStore } from '../partnerStore'
import {
  isOrderOf,
  mapPaymentSettings,
  mapPayoutOrder,
  payoutPageSize,
  payoutRefusals,
  toPayoutRequest,
  type PaymentSystemSettingsView,
  type PayoutDraft,
} from './payoutModels'

export const usePayoutStore = defineTopicStore('payout', (topic) => {
  const service = createServiceClient(PayoutServiceHttpClient)
  const partner = usePartnerStore()

  const settings = topic.resource({
    empty: (): PaymentSystemSettingsView | null => null,
    read: async (options) => mapPaymentSettings(await service.getPaymentSystemSettings({}, options)),
  })
  const autoPayout = topic.resource({
    empty: () => false,
    read: async (options) => Boolean((await service.getAutoPayoutStatus({}, options)).active),
  })

  /** Here and not in the dialog, which may be closed while the order is on its way. */
  const isOrdering = topic.state(() => false)

  /** An empty reply, shown as none, would leave no way to the other pages. */
  const hasPayouts = topic.state(() => false)

  async function loadPayoutOrders(page: number, pageSize: number, signal?: AbortSignal) {
    const pagination = toPagination(page, pageSize)
    const options = { ...fresh(signal), refusesEmpty: hasPayouts.value }
    const reply = await service.findPayoutOrders({ pagination }, options)
    if (reply.payout_order?.length) hasPayouts.value = true
    return { orders: reply.payout_order ?? [], totalSize: reply.pagination?.total ?? 0 }
  }

  const loadReferralLogins = async (signal?: AbortSignal) =>
    ((await service.getAvailableReferralList({}, fresh(signal))).referral ?? []).map(({ login = '' }) => login)

  async function refreshPaymentSystem() {
    const reply = await service.refreshPaymentSystem()
    // With nothing in it the reply would pass for "no payouts for you".
    return reply?.yandex || reply?.bank ? mapPaymentSettings(reply) : settings.readNewest()
  }
  const refreshPaymentSettings = () => settings.change(refreshPaymentSystem, { show: (_, refreshed) => refreshed })

  const removeYandexWallet = () =>
    settings
      .change<unknown>(() => service.removePaymentSystem({ name: 'YANDEX' }), {
        found: (newest) => !newest?.yandex?.wallet,
        show: (known) => (known?.yandex ? { ...known, yandex: { ...known.yandex, wallet: null } } : known),
      })
      .catch(failsAs(t('Не удалось удалить кошелек')))

  const saveAutoPayoutStatus = (active: boolean) =>
    autoPayout
      .change<unknown>(() => service.setAutoPayoutStatus({ active }), {
        found: (newest) => newest === active,
        show: () => active,
      })
      .catch(failsAs(t('Не удалось изменить настройки платежей.')))

  const beginOrder = () =>
    createOnce({
      tellsEarlier: false,
      async create(draft: PayoutDraft) {
        const request = service.createPayoutOrder(toPayoutRequest(draft)).catch(async (failure) => {
          await clearApiCache() // only a reply does that by itself, and the balance in it may be wrong now
          throw failure
        })
        return mapPayoutOrder(await accept(request, 'order', payoutRefusals()))
      },
      findNamesakes: async (draft) =>
        (await loadPayoutOrders(1, payoutPageSize)).orders
          .filter((order) => isOrderOf(draft, order))
          .map((order) => ({ ...mapPayoutOrder(order), created_at: order.created_at })),
    })
  /** Remembers the attempts whose replies were lost, until one order is known to be made. */
  const sendOrder = topic.state(beginOrder)

  /**
   * Gives the draft that was ordered: an earlier one if that turns out to have gone through, and then this one is not sent.
   * Gives nothing while another is being sent. However it ends, the balance is read anew.
   */
  async function createPayout(draft: PayoutDraft) {
    if (isOrdering.value) return
    isOrdering.value = true
    try {
      void clearApiCache() // a reload before the reply would show the balance of before
      const { request } = await partner.summary.change(() => sendOrder.value(draft))
      sendOrder.value = beginOrder()
      isOrdering.value = false
      return request
    } catch (error) {
      if (isAbortError(error)) throw error // another account by now, whose flag this is not
      if (error instanceof RefusalError) partner.loadPartnerInfo().catch(GlobalErrorHandler.handleError)
      isOrdering.value = false
      throw error
    }
  }

  return {
    settings,
    paymentSettings: computed(() => settings.data),
    refreshPaymentSettings,
    removeYandexWallet,
    autoPayout,
    saveAutoPayoutStatus,
    isOrdering,
    createPayout,
    loadPayoutOrders,
    loadReferralLogins,
  }
})
