/*
 * Holds the payment settings and the automatic payout switch as resources of the payout topic,
 * while payout orders and referral logins are returned to the caller and not stored. Changes to
 * settings or the switch run through the change method of that resource, so its data and the
 * request stay together. A new payout runs through the summary of the partner store instead. The
 * order list has a second use: payout creation searches it for an order that matches the draft.
 */
import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { accept } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { PayoutServiceHttpClient } from '@/service-definitions/partner.v1'
import { defineTopicStore } from '@/session/topicStore'
import { toPagination } from '../models'
import { fresh, usePartnerStore } from '../partnerStore'
import {
  isOrderOf,
  mapPaymentSettings,
  payoutPageSize,
  payoutRefusals,
  toPayoutRequest,
  type PaymentSystemSettingsView,
  type PayoutDraft,
} from './payoutModels'

export const usePayoutStore = defineTopicStore('payout', (topic) => {
  const service = createServiceClient(PayoutServiceHttpClient)
  const partner = usePartnerStore()

  // The type includes null, so whoever reads the settings must allow for having none, as
  // removeYandexWallet does.
  const settings = topic.resource({
    empty: (): PaymentSystemSettingsView | null => null,
    read: async (options) => mapPaymentSettings(await service.getPaymentSystemSettings({}, options)),
  })
  const autoPayout = topic.resource({
    empty: () => false,
    // A reply that leaves out the active field counts as switched off.
    read: async (options) => Boolean((await service.getAutoPayoutStatus({}, options)).active),
  })

  /** There are payouts, so an empty reply is a failure: shown as an empty list, it would take the other pages away. */
  const hasPayouts = topic.state(() => false)

  async function loadPayoutOrders(page: number, pageSize: number, signal?: AbortSignal) {
    const pagination = toPagination(page, pageSize)
    // The flag is read before the request starts, so the first list may be empty, and the rule
    // applies once some page has brought an order.
    const options = { ...fresh(signal), refusesEmpty: hasPayouts.value }
    const reply = await service.findPayoutOrders({ pagination }, options)
    // Only ever set to true here: a later empty page doesn't take the knowledge back.
    if (reply.payout_order?.length) hasPayouts.value = true
    return { orders: reply.payout_order ?? [], totalSize: reply.pagination?.total ?? 0 }
  }

  // A missing list becomes an empty one, and a referral without a login yields an empty text
  // rather than undefined.
  const loadReferralLogins = async (signal?: AbortSignal) =>
    ((await service.getAvailableReferralList({}, fresh(signal))).referral ?? []).map(({ login = '' }) => login)

  async function refreshPaymentSystem() {
    const reply = await service.refreshPaymentSystem()
    // A reply without both would read as "no payouts for you": the settings are read instead.
    return reply?.yandex || reply?.bank ? mapPaymentSettings(reply) : settings.readNewest()
  }
  // What refreshPaymentSystem resolves to takes the place of the known settings, whether it came
  // from the refresh or from the second read.
  const refreshPaymentSettings = () => settings.change(refreshPaymentSystem, { show: (_, refreshed) => refreshed })

  // Only the wallet is cleared, in a copy; the other settings stay. Null settings, or settings
  // without a yandex part, are passed on unchanged.
  const removeYandexWallet = () =>
    settings.change(
      () =>
        attempt(() => service.removePaymentSystem({ name: 'YANDEX' }), { failure: t('Не удалось удалить кошелек') }),
      { show: (known) => (known?.yandex ? { ...known, yandex: { ...known.yandex, wallet: null } } : known) },
    )

  const saveAutoPayoutStatus = (active: boolean) =>
    autoPayout.change(
      () =>
        attempt(() => service.setAutoPayoutStatus({ active }), {
          failure: t('Не удалось изменить настройки платежей.'),
        }),
      { show: () => active },
    )

  const sendOrder = createOnce({
    // One constant key, whatever the draft: two different drafts count as the same order here.
    order: () => 'payout',
    create: (draft: PayoutDraft) =>
      accept(service.createPayoutOrder(toPayoutRequest(draft)), 'order', payoutRefusals()),
    // Only the first page is searched, so a matching order further back is not found.
    find: async (draft) =>
      (await loadPayoutOrders(1, payoutPageSize)).orders.filter((order) => isOrderOf(draft, order)),
  })
  /** The balance is read anew, and with it the list of payouts. */
  const createPayout = (draft: PayoutDraft) => partner.summary.change(() => sendOrder(draft))

  return {
    settings,
    paymentSettings: computed(() => settings.data),
    refreshPaymentSettings,
    removeYandexWallet,
    autoPayout,
    saveAutoPayoutStatus,
    createPayout,
    loadPayoutOrders,
    loadReferralLogins,
  }
})
