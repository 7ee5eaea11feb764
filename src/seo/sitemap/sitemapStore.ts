import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { attempt } from '@/core/changes/outcome'
import { accept, ifRefused, unlessRefused, type RefusalTable } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions, noInvalidateOptions } from '@/core/transport/requestPresets'
import { generalFailure, warnOfFailure } from '@/seo'
import {
  OrderServiceHttpClient,
  PlanServiceHttpClient,
  ScheduleServiceHttpClient,
  type CreateOrderRequest,
  type DomainHistoryEntry,
  type Order,
  type OrderErrorCode,
  type PublishedSitemap,
  type ScheduleInterval,
  type SitemapBillingSummary,
} from '@/service-definitions/sitemapProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { isRunning, isSameSite } from './orders'

const refusals = (): RefusalTable<OrderErrorCode> => ({
  EMPTY_DOMAIN: { text: t('Домен для генерации карты сайта не выбран'), field: 'domain' },
  INVALID_DOMAIN: { text: t('Выбран некорректный домен'), field: 'domain' },
  ALREADY_PROCESSING: { text: t('Карта сайта уже создается'), field: 'domain' },
})
const lastOrdersOf = (entries: DomainHistoryEntry[]) => entries.flatMap(({ last_orders = [] }) => last_orders)

/** The domains that have sitemaps, their orders, and what an order costs. */
export const useSitemapStore = defineTopicStore('sitemap', (topic) => {
  const service = createServiceClient(OrderServiceHttpClient)

  const summary = topic.resource<SitemapBillingSummary>({
    empty: () => ({}),
    read: (options) => createServiceClient(PlanServiceHttpClient).getCustomerBillingSummary({}, options),
  })
  const sitemapBillingSummary = computed(() => ({
    remaining_free_generations: Number(summary.data.remaining_free_generations ?? 0),
    max_pages_per_second_speed: summary.data.max_pages_per_second_speed ?? 0,
    max_pages_per_domain: summary.data.max_pages_per_domain ?? 0,
    rate: summary.isLoaded ? (summary.data.rate ?? 0) : undefined,
  }))
  const refreshSitemapBillingSummary = () => summary.load().catch(warnOfFailure)

  async function readHistory(options = freshReadOptions()) {
    const request = unlessRefused(service.getDomainHistory({}, options), {}, generalFailure())
    return (await request.catch(ifRefused('NOT_FOUND')))?.history?.domains ?? []
  }
  const history = topic.resource({ empty: (): DomainHistoryEntry[] => [], read: readHistory })

  /** Orders that were asked for one by one. */
  const fetched = topic.state(() => new Map<string, Order>())
  const published = topic.state(() => new Map<string, PublishedSitemap | undefined>())

  /** An order that has ended never runs again, whichever reply comes last. */
  const newer = (order: Order, other?: Order) => (other && isRunning(order) ? other : order)
  const remember = (order: Order) =>
    void fetched.value.set(order.id, newer(fetched.value.get(order.id) ?? order, order))
  const orders = computed(() => {
    const listed = lastOrdersOf(history.data).filter(({ id }) => id)
    return new Map([
      ...fetched.value,
      ...listed.map((order) => [order.id, newer(order, fetched.value.get(order.id))] as const),
    ])
  })
  const runningIds = computed(() => [...orders.value.values()].filter(isRunning).map(({ id }) => id))

  const entryOf = ({ id, domain_id }: Order) =>
    history.data.find((entry) => entry.domain_id === domain_id || entry.last_orders?.some((order) => order.id === id))
  const publishedOf = (order: Order) => published.value.get(order.id) ?? entryOf(order)?.published_sitemap

  function load() {
    // What has ended stays known: the earlier list, shown until the new one is here, may still call it running.
    for (const [id, order] of fetched.value) if (isRunning(order)) fetched.value.delete(id)
    return Promise.all([history.load().catch(warnOfFailure), refreshSitemapBillingSummary()])
  }

  async function fetchOrder(order_id: string, options = freshReadOptions()) {
    const { data } = await service.getOrder({ order_id }, options)
    published.value.set(order_id, data?.published_sitemap)
    if (data?.order) remember(data.order)
    return data?.order
  }

  async function readAllOrders(domain_id: string) {
    return (await accept(service.getOrderHistory({ domain_id }, freshReadOptions()), 'history')).orders ?? []
  }

  /** Undefined where the provider has no settings for it. */
  async function readWithQueryParams() {
    const { settings } = await service.getAdditionalOrderSettings()
    return settings && Boolean(settings.with_query_params)
  }

  const validateOrder = (domain: string) =>
    unlessRefused(service.validateOrder({ domain }), refusals(), generalFailure())

  /** The history follows by itself: nobody waits for it, and its failure is none of the change's. */
  async function changeOrder(
    send: () => Promise<Order>,
    show?: (entries: DomainHistoryEntry[], order: Order) => DomainHistoryEntry[],
  ) {
    const order = await history.change(send, { show, reload: false })
    remember(order)
    void history.refresh()
    return order
  }

  const sendOrder = createOnce({
    order: ({ domain }) => `sitemap ${domain}`,
    create: (request: CreateOrderRequest) =>
      accept(service.createOrder(request, noInvalidateOptions()), 'order', refusals(), generalFailure()),
    find: async ({ domain }) => lastOrdersOf(await readHistory()).filter((order) => isSameSite(order.domain, domain)),
    known: () => (history.isLoaded ? lastOrdersOf(history.data) : undefined),
  })
  async function createOrder(request: CreateOrderRequest) {
    const schedule = { interval: request.schedule_interval }
    // Whoever cancels it at once has to read that the site goes on being updated, however late the history is.
    const created = await changeOrder(
      () => sendOrder(request),
      (entries, order) => {
        const { domain_id = '', domain } = order
        const known = entries.find((entry) => entry.domain_id === domain_id)
        const entry = { ...known, domain_id, domain, schedule, last_orders: [order, ...(known?.last_orders ?? [])] }
        return [entry, ...entries.filter((other) => other !== known)]
      },
    )
    void refreshSitemapBillingSummary()
    return created
  }

  const cancelOrder = (order_id: string) =>
    changeOrder(() =>
      attempt(() => accept(service.cancelOrder({ order_id }), 'order'), {
        done: () => fetchOrder(order_id).then((order) => order?.status === 'CANCELED' && order),
      }),
    )

  function setSchedule(domain_id: string, interval: ScheduleInterval) {
    const schedules = createServiceClient(ScheduleServiceHttpClient)
    const send = () => accept(schedules.manageSchedule({ domain_id, interval }, noInvalidateOptions()), 'data')
    return history.change<Pick<DomainHistoryEntry, 'schedule'>>(send, {
      show: (entries, { schedule }) =>
        entries.map((entry) => (entry.domain_id === domain_id ? { ...entry, schedule } : entry)),
    })
  }

  return {
    summary,
    sitemapBillingSummary,
    history,
    orders,
    runningIds,
    entryOf,
    publishedOf,
    load,
    fetchOrder,
    readAllOrders,
    readWithQueryParams,
    validateOrder,
    createOrder,
    cancelOrder,
    setSchedule,
  }
})
