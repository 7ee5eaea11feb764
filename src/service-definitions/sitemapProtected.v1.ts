/** The sitemap generator: its orders, price and schedules. */
import {
  aboutMoney,
  asRead,
  defineService,
  get,
  names,
  post,
  repeatable,
  type Empty,
  type Refusal,
} from './defineService'

/**
 * A value and a type share this name: the object is there at run time, and the type below is made
 * of its keys, so an interval added here reaches both.
 */
export const ScheduleInterval = names('NOT_SPECIFIED', 'DAILY', 'WEEKLY', 'TWO_WEEKS', 'MONTHLY')
export type ScheduleInterval = keyof typeof ScheduleInterval
export interface Schedule {
  interval?: ScheduleInterval
}

/**
 * "CANCELED" has one L here and two in the analyzer's `AnalysisStatus`, so a comparison can't be
 * copied from one to the other.
 */
export type OrderStatus = '_' | 'COMPLETED' | 'PENDING' | 'PROCESSING' | 'GENERATING' | 'ERROR' | 'CANCELED'

/** One generation of one domain's sitemap. */
export interface Order {
  id: string
  domain?: string
  domain_id?: string
  status?: OrderStatus
  /** ISO 8601: as texts they stand in the order of time. */
  created_at?: string
  updated_at?: string
  /**
   * May be text, so pass it through `Number` before adding: `'30' + 5` gives "305".
   */
  seconds_in_pause?: number | string
  /**
   * "50" of "200" pages is `Number('50') / Number('200')`, or 0.25. A total of 0 needs a case of
   * its own, since dividing by it gives NaN or Infinity.
   */
  progress?: { pages_done?: number | string; pages_total?: number | string }
  /** Paths below "/sitemap-download". */
  success_result?: { txt_link?: string; xml_link?: string }
  error?: Refusal<'_' | 'TOO_MANY_TIMEOUTS' | 'TOO_MANY_INTERNAL_ERRORS'>
}

export interface PublishedSitemapFile {
  type?: '_' | 'XML' | 'XML_INDEX' | 'XML_PART'
  url?: string
  filename?: string
}
export interface PublishedSitemap {
  files?: PublishedSitemapFile[]
}
/**
 * The type promises no order for `last_orders`; to find the newest, compare `created_at`.
 */
export interface DomainHistoryEntry {
  domain_id: string
  domain?: string
  schedule?: Schedule
  last_orders?: Order[]
  published_sitemap?: PublishedSitemap
}

export interface SitemapBillingSummary {
  remaining_free_generations?: number
  max_pages_per_second_speed?: number
  max_pages_per_domain?: number
  /** Roubles for one generation. */
  rate?: number
}

/**
 * The interval can't be left out: an order without regular updates says "NOT_SPECIFIED".
 */
export interface CreateOrderRequest {
  domain: string
  with_query_params: boolean
  schedule_interval: ScheduleInterval
}
type CreateOrderCode = 'EMPTY_DOMAIN' | 'INVALID_DOMAIN' | 'ALREADY_PROCESSING' | 'INSUFFICIENT_FUNDS'
type ValidateOrderCode = 'INTERNAL_ERROR' | 'INVALID_DOMAIN' | 'ALREADY_PROCESSING'
/**
 * The two lists overlap in "INVALID_DOMAIN" and "ALREADY_PROCESSING", so 4 and 3 codes make 5, and
 * "_" is the sixth. One table of messages can serve both calls.
 */
export type OrderErrorCode = CreateOrderCode | ValidateOrderCode | '_'

/**
 * Joined to a reply by `&`, so `error` lies beside the result. Without an argument "_" is the one
 * code left.
 */
type Refused<Code extends string = never> = { error?: Refusal<Code | '_'> }

/**
 * `validateOrder` has no result besides `error`: a reply without one means the domain was
 * accepted. Lack of money shows up in `createOrder` alone. `getOrder` wraps its result in `data`,
 * unlike `createOrder` and `cancelOrder`.
 */
export class OrderServiceHttpClient extends defineService('zorun.sitemapProtected.v1.order.OrderServiceHttpClient', {
  createOrder: post<CreateOrderRequest, { order?: Order } & Refused<CreateOrderCode>>('/v1/sitemap/order'),
  validateOrder: post<{ domain: string }, Refused<ValidateOrderCode>>('/v1/sitemap/order/validate', asRead),
  getAdditionalOrderSettings: get<Empty, { settings?: { with_query_params?: boolean } } & Refused>(
    '/v1/sitemap/order/settings',
  ),
  cancelOrder: post<{ order_id: string }, { order?: Order } & Refused<'ORDER_NOT_FOUND' | 'INVALID_STATUS'>>(
    '/v1/sitemap/order/cancel',
  ),
  getOrder: get<
    { order_id: string },
    { data?: { order?: Order; published_sitemap?: PublishedSitemap } } & Refused<'NOT_FOUND'>
  >('/v1/sitemap/order/{order_id}'),
  getOrderHistory: get<
    { domain_id: string },
    { history?: { orders?: Order[] } } & Refused<'INVALID_DOMAIN' | 'NOT_FOUND'>
  >('/v1/sitemap/order/history/{domain_id}'),
  getDomainHistory: get<Empty, { history?: { domains?: DomainHistoryEntry[] } } & Refused<'NOT_FOUND'>>(
    '/v1/sitemap/domain/history',
  ),
}) {}

export class PlanServiceHttpClient extends defineService('zorun.sitemapProtected.v1.plan.PlanServiceHttpClient', {
  getCustomerBillingSummary: get<Empty, SitemapBillingSummary>('/v1/sitemap/plan/billing-summary', aboutMoney),
}) {}

/**
 * Changes the interval of a domain known by its id; a new order can set one too, through
 * `schedule_interval`.
 */
export class ScheduleServiceHttpClient extends defineService(
  'zorun.sitemapProtected.v1.schedule.ScheduleServiceHttpClient',
  {
    /** "NOT_SPECIFIED" switches the updates off; the reply then has no schedule. */
    manageSchedule: post<
      { domain_id: string; interval: ScheduleInterval },
      { data?: { schedule?: Schedule } } & Refused<'INTERNAL_ERROR' | 'NOT_FOUND'>
    >('/v1/sitemap/schedule', repeatable),
  },
) {}
