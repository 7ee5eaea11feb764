/** What the customer has chosen in a list, as the back end wants it: paths in the form in which they come. */
import type { AnalysisFilter, ListReply, OrderDirection, PageFilter } from '@/service-definitions/siteAnalyzer.v2'
import type { DatesSettings, PagesSettings, Sort } from './listState'

/** `page` is counted from 0. */
export type SitesParams = Sort<'FQDN'> & { page: number; filter: string }
export type PagesParams = PagesSettings & { domainId: string; page: number; filterValue: string }
export type AnalysesParams = DatesSettings & { pageId: string; page: number; startDate?: string; endDate?: string }

/**
 * Everything but 'asc' is sent as descending. The page number goes out as it came, with no shift.
 */
const orderAndPage = <Key>({ sortBy, sortOrder }: Sort<Key>, page: number) => ({
  order_by: { key: sortBy, direction: (sortOrder === 'asc' ? 'ASC' : 'DESC') as OrderDirection },
  pagination: { page },
})

/**
 * What remains after `filter` and `page` are taken out is the sort. An empty search sends an empty
 * list of filters.
 */
export const sitesRequest = ({ filter, page, ...sort }: SitesParams) => ({
  filters: filter ? [{ by_domain_substring: { substring: filter } }] : [],
  ...orderAndPage(sort, page),
})

/**
 * Lists rather than single filters, so that 'all' can add nothing when it is spread into the
 * request.
 */
const byResult: Record<PagesSettings['filters']['filterBy'], PageFilter[]> = {
  all: [],
  FAILED: [{ by_has_errors: { enabled: true } }],
  PASSED: [{ by_last_analysis_status: { status: ['COMPLETED'] } }],
  WARNING: [{ by_has_warnings: { enabled: true } }],
}

/** The reverse of `pathOf`. */
const encodePath = (text: string) => text.replace(/\P{ASCII}+/gu, encodeURIComponent)

/**
 * The typed text is encoded only where it is not ASCII, so a pasted "%20" stays as it is and does
 * not become "%2520". Whole runs are encoded at once, which keeps surrogate pairs together; half a
 * pair would make `encodeURIComponent` throw.
 */
export const pagesRequest = ({ domainId, filterValue, filters, sort, page }: PagesParams) => ({
  domain_id: domainId,
  filters: [
    ...(filterValue ? [{ by_page_substring: { substring: encodePath(filterValue) } }] : []),
    ...byResult[filters.filterBy],
    ...(filters.filterByFactor ? [{ by_factors: { factor_id: [filters.filterByFactor] } }] : []),
  ],
  ...orderAndPage(sort, page),
})

export function analysesRequest({ pageId, startDate, endDate, filters: chosen, sort, page }: AnalysesParams) {
  const filters: AnalysisFilter[] = []
  // A period needs both ends; with only one of them chosen, the list is not narrowed by date.
  if (startDate && endDate) filters.push({ by_started_at: { from: startDate, to: endDate } })
  if (chosen.filterByStatus !== 'all') filters.push({ by_status: { status: [chosen.filterByStatus] } })
  return { page_id: pageId, filters, ...orderAndPage(sort, page) }
}

export interface Rows<Item> {
  items: Item[]
  pageCount: number
}
/**
 * An empty list still has one page. Each call makes a new object, so no two lists share an array.
 */
export const noRows = <Item>(): Rows<Item> => ({ items: [], pageCount: 1 })

/** A refusal leaves the list as it is. */
export const rowsOf = <Item>(reply: ListReply<Item> | undefined, { items, pageCount }: Rows<Item>): Rows<Item> =>
  reply ? { items: reply.items ?? [], pageCount: reply.pagination?.pages_total ?? 1 } : { items, pageCount }
