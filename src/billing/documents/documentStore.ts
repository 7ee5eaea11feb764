import { settings } from '@/config'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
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
import { compareOrdersById, getPaperDocumentUid, isOnOrder, type PostalPeriod } from './documents'

/** Roubles: of one sending by subscription, and what an order asks for when money is short. */
export const PAPER_SENDING_PRICE = settings.prices.papers
export const PAPER_ORDER_AMOUNT = settings.prices.paperOrder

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

  const sendOrder = createOnce({
    order: () => 'papers',
    async create(request: NonNullable<Parameters<typeof paper.createOrder>[0]>): Promise<Pick<PaperOrder, 'id'>> {
      const texts = { INSUFFICIENT_FUNDS: t('Недостаточно средств') }
      await accept(paper.createOrder(request), 'success', (error) =>
        Object.assign(new RefusalError(error, texts, t('Не удалось заказать отправку документов')), {
          name: 'OrderPapersError',
        }),
      )
      return { id: '' }
    },
    /** An order doesn't name its papers, but each paper tells whether it is on order. */
    async find({ item, address }) {
      const [papers, orders] = await Promise.all([paperDocuments.readNewest(), paperOrders.readNewest()])
      const ordered = papers.filter(isOnOrder).map(getPaperDocumentUid)
      return item.every((sent) => ordered.includes(getPaperDocumentUid(sent)))
        ? orders.filter((order) => order.address === address)
        : []
    },
  })

  /** Ends once the order is accepted. The lists are reloaded without anybody waiting for them. */
  async function createPaperOrder(papers: PaperDocument[], address: string, save_address: boolean) {
    const item = papers.map(({ id, type }) => ({ id, type }))
    await paperDocuments.change(() => sendOrder({ item, address, save_address }), { reload: false })
    paperDocuments.load().catch(GlobalErrorHandler.handleError)
    void paperOrders.refresh()
  }

  async function cancelPaperOrder(id: PaperOrder['id']) {
    const isCancelled = async () =>
      (await paperOrders.load()).some((order) => order.id === id && order.status === 'CANCELED')
    const failure = t('Заявку отменить не удалось, обратитесь в техническую поддержку')
    await paperDocuments.change(
      () =>
        attempt(() => unlessRefused(paper.cancelOrder({ id })), {
          done: isCancelled,
          failure,
          hidesReason: true,
        }),
      { reload: false },
    )
    void paperDocuments.refresh()
    void customerStore.reloadCustomer(true) // what was charged may be back
  }

  async function setPostalSubscription(enabled: boolean, period?: PostalPeriod) {
    const type = period || (enabled ? undefined : 'YEAR')
    const failure = enabled ? t('Подписка не подключена') : t('Подписка не отключена')
    await paperSettings.change(
      () => attempt(() => paper.setPostalSubscriptionStatus({ enabled, type }), { failure, hidesReason: true }),
      { show: () => ({ postal: { subscribed: enabled, subscribe_type: type } }) },
    )
    paperSettings.load().catch(GlobalErrorHandler.handleError)
  }

  async function setEmailSubscription(enabled: boolean) {
    await paper.setEmailSubscriptionStatus({ enabled })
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
    const request = reconciliation.requestReconciliationAct({ year, organization_id })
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
