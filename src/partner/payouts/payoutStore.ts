import { computed } from 'vue'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { AppError, isAbortError } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { clearApiCache } from '@/core/transport/responseCache'
import { PayoutServiceHttpClient } from '@/service-definitions/partner.v1'
import { defineTopicStore } from '@/session/topicStore'
import { toPagination } from '../models'
import { fresh, usePartnerStore } from '../partnerStore'
import {
  mapPaymentSettings,
  payoutPageSize,
  payoutRefusals,
  toPayoutRequest,
  type PaymentSystemSettingsView,
  type PayoutDraft,
} from './payoutModels'

/** A failed request is told in these words; the end of the session stays what it is. */
const failsAs = (message: string) => (error: unknown) => {
  throw isUnanswered(error) ? new AppError(message) : error
}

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

  async function loadPayoutOrders(page: number, pageSize: number, signal?: AbortSignal) {
    const reply = await service.findPayoutOrders({ pagination: toPagination(page, pageSize) }, fresh(signal))
    return { orders: reply.payout_order ?? [], totalSize: reply.pagination?.total ?? 0 }
  }

  const loadReferralLogins = async (signal?: AbortSignal) =>
    ((await service.getAvailableReferralList({}, fresh(signal))).referral ?? []).map(({ login = '' }) => login)

  const refreshPaymentSettings = () =>
    settings.change(() => service.refreshPaymentSystem(), { show: (_, reply) => mapPaymentSettings(reply) })

  const removeYandexWallet = () =>
    settings
      .change(() => service.removePaymentSystem({ name: 'YANDEX' }), {
        show: (known) => (known?.yandex ? { ...known, yandex: { ...known.yandex, wallet: null } } : known),
      })
      .catch(failsAs(t('Не удалось удалить кошелек')))

  const saveAutoPayoutStatus = (active: boolean) =>
    autoPayout
      .change(() => service.setAutoPayoutStatus({ active }), { show: () => active })
      .catch(failsAs(t('Не удалось изменить настройки платежей.')))

  /** When the reply is lost, an order that wasn't in the list before tells that this one went through. */
  async function sendOrder(draft: PayoutDraft) {
    const alike = async () =>
      (await topic.unlessLeft(loadPayoutOrders(1, payoutPageSize))).orders.filter(
        ({ amount, type }) => amount === draft.amount && type === draft.kind.toUpperCase(),
      )
    const older = new Set((await alike()).map(({ id }) => id))
    async function findOrder() {
      await clearApiCache() // only a reply does that by itself, and the balance in it may be wrong now
      const order = (await alike()).find(({ id }) => !older.has(id))
      return order && { order, error: undefined }
    }
    const { order, error } = await service.createPayoutOrder(toPayoutRequest(draft)).catch(unlessDone(findOrder))
    if (!order) throw new RefusalError(error, payoutRefusals())
  }

  /** False while another is being sent. However it ends, the balance is read anew. */
  async function createPayout(draft: PayoutDraft) {
    if (isOrdering.value) return false
    isOrdering.value = true
    try {
      await partner.summary.change(() => sendOrder(draft))
    } catch (error) {
      if (isAbortError(error)) throw error // another account by now, whose flag this is not
      if (error instanceof RefusalError) partner.loadPartnerInfo().catch(GlobalErrorHandler.handleError)
      isOrdering.value = false
      throw error
    }
    isOrdering.value = false
    return true
  }

  return {
    paymentSettings: computed(() => settings.data),
    loadPaymentSettings: () => settings.load(),
    refreshPaymentSettings,
    removeYandexWallet,
    autoPayout,
    loadAutoPayoutStatus: () => autoPayout.load(),
    saveAutoPayoutStatus,
    isOrdering,
    createPayout,
    loadPayoutOrders,
    loadReferralLogins,
  }
})
