import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import { createEachOnce, unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { noCacheOptions } from '@/core/transport/requestPresets'
import { ReconciliationServiceHttpClient, type ReconciliationErrorCode } from '@/service-definitions/document.v1'
import {
  EdoServiceHttpClient,
  PaperServiceHttpClient,
  type EdoDocument,
  type PaperDocument,
  type PaperOrder,
  type PaperSettings,
} from '@/service-definitions/documentProtected.v1'
import { useCustomerStore } from '@/session/customer'
import { defineTopicStore } from '@/session/topicStore'
import { compareOrdersById, periodInEffect, type PostalPeriod } from './documents'

/** Roubles: of one sending by subscription, and what an order asks for when money is short. */
export const PAPER_SENDING_PRICE = 100
export const PAPER_ORDER_AMOUNT = 1150

export const useDocumentStore = defineTopicStore('document', (topic) => {
  const paper = createServiceClient(PaperServiceHttpClient)
  const reconciliation = createServiceClient(ReconciliationServiceHttpClient)
  const customerStore = useCustomerStore()

  const digitalDocuments = topic.resource({
    empty: (): EdoDocument[] => [],
    read: async (options) => (await createServiceClient(EdoServiceHttpClient).getDocuments({}, options)).document ?? [],
  })
  const paperDocuments = topic.resource({
    empty: (): PaperDocument[] => [],
    read: async (options) => (await paper.getDocuments({}, options)).document ?? [],
  })
  const paperOrders = topic.resource({
    empty: (): PaperOrder[] => [],
    read: async (options) => [...((await paper.getOrders({}, options)).order ?? [])].sort(compareOrdersById),
  })
  const paperSettings = topic.resource({
    empty: (): PaperSettings => ({}),
    read: (options) => paper.getSettings({}, options),
  })
  /** No reply tells whether copies are sent: this is what the customer has chosen since he signed in. */
  const isSendBills = topic.state(() => false)

  const sendOrder = createEachOnce({
    async create(request: Parameters<typeof paper.createOrder>[0]): Promise<Pick<PaperOrder, 'id'>> {
      const texts = { INSUFFICIENT_FUNDS: t('Недостаточно средств') }
      await accept(paper.createOrder(request), 'success', (error) =>
        Object.assign(new RefusalError(error, texts, t('Не удалось заказать отправку документов')), {
          name: 'OrderPapersError',
        }),
      )
      return { id: '' }
    },
    findNamesakes: () => paperOrders.load(),
    known: () => (paperOrders.isLoaded ? paperOrders.data : undefined),
    tellsEarlier: true,
  })

  /** Done as soon as the order is accepted: the lists follow by themselves. */
  async function createPaperOrder(papers: PaperDocument[], address: string, save_address: boolean) {
    const item = papers.map(({ id, type }) => ({ id, type }))
    await paperDocuments.change(() => sendOrder({ item, address, save_address }), { reload: false })
    paperDocuments.load().catch(GlobalErrorHandler.handleError)
    void paperOrders.refresh()
    void customerStore.reloadCustomer(true) // the balance, and the address if it was saved
  }

  async function cancelPaperOrder(id: PaperOrder['id']) {
    const isCancelled = async () =>
      (await paperOrders.load()).some((order) => order.id === id && order.status === 'CANCELED')
    const send = () => unlessRefused(paper.cancelOrder({ id }))
    await paperDocuments.change<unknown>(() => send().catch(unlessDone<unknown>(isCancelled)), { reload: false })
    void paperDocuments.refresh()
    void customerStore.reloadCustomer(true) // what was charged may be back
  }

  async function setPostalSubscription(enabled: boolean, period?: PostalPeriod) {
    const type = period || (enabled ? undefined : 'YEAR')
    await paperSettings.change<unknown>(() => paper.setPostalSubscriptionStatus({ enabled, type }), {
      found: (stored) => periodInEffect(stored) === (enabled ? type : ''),
      show: () => ({ postal: { subscribed: enabled, subscribe_type: type } }),
    })
    paperSettings.load().catch(GlobalErrorHandler.handleError)
  }

  async function setEmailSubscription(enabled: boolean) {
    // No reply shows whether the last one got through, but sent again it changes nothing more.
    await topic.unlessLeft(paper.setEmailSubscriptionStatus({ enabled }, { retry: 3 }))
    isSendBills.value = enabled
  }

  async function requestReconciliationAct(year: number, organization_id: number) {
    function refusalOf(error?: { code?: ReconciliationErrorCode }) {
      const refusal = new RefusalError<ReconciliationErrorCode>(error?.code ?? '_', {
        UNAVAILABLE_PERIOD: t('Выбран неверный период'),
        ACTS_PROCESSING: t('Формирование акта сверки недоступно'),
      })
      return Object.assign(refusal, { name: 'GetReconciliationActError' })
    }
    const request = topic.unlessLeft(reconciliation.requestReconciliationAct({ year, organization_id }))
    const success = await accept(request, 'success', refusalOf)
    if (!success.download_link && !success.ticket_id) throw refusalOf()
    return success
  }

  return {
    digitalDocuments,
    paperDocuments,
    paperOrders,
    paperSettings,
    isSendBills,
    createPaperOrder,
    cancelPaperOrder,
    setPostalSubscription,
    setEmailSubscription,
    requestReconciliationAct,
    loadPaperOrderDocuments: async (id: PaperOrder['id']) =>
      (await paper.getOrderDetails({ id }, noCacheOptions())).document ?? [],
    loadRelatedPaperDocuments: async ({ id, type }: PaperDocument) =>
      id && type ? ((await paper.getRelatedDocuments({ id, type }, noCacheOptions())).document ?? []) : [],
    loadReconciliationPeriods: async () =>
      (await reconciliation.getAvailablePeriods({}, noCacheOptions())).period ?? [],
  }
})
