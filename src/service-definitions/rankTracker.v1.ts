/** Where the customer's sites stand in the results of search engines. Rates are in roubles. */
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
 * Value and type share the name, so one import serves for both. The type is read off the object,
 * and another engine needs just one more argument here.
 */
export const SearchEngine = names('SEARCH_ENGINE_YANDEX', 'SEARCH_ENGINE_GOOGLE')
export type SearchEngine = keyof typeof SearchEngine

export interface LocalizedName {
  /** "LANGUAGE_RU", "LANGUAGE_EN" … */
  language?: string
  value?: string
}
/**
 * Names without an id. Where it is used bare, as in `TrackerLocation`, the place can be shown but
 * not sent back in a request.
 */
interface Named {
  names?: LocalizedName[]
}
/**
 * Its id is what `getRegions` asks for, so the country has to be chosen before the regions can be
 * listed.
 */
export interface TrackerCountry extends Named {
  country_id: string
}
/**
 * Its id goes into `region_id` of `CreateDomainRequest`.
 */
export interface TrackerRegion extends Named {
  region_id: string
  is_capital?: boolean
}
export interface TrackerLocation {
  country?: Named
  region?: Named
}

/** One day of a history. Histories begin with the newest day. */
export interface PositionPoint {
  date?: string
  /** 0: not within the tracked range. That of a domain is the average of its keywords. */
  position?: number
  was_tracked?: boolean
  out_of_bounds?: boolean
}
export interface TrackedDomain {
  /**
   * The one field that is sure to be there; it fills the placeholder in the paths of the domain
   * methods.
   */
  domain_id: string
  host?: string
  search_engine?: SearchEngine
  created_at?: string
  location?: TrackerLocation
  /**
   * With the newest day first, a change is the second position minus the first: 8 yesterday and 5
   * today give 3 places up. Leave out a position of 0 before such sums, or a domain outside the
   * range looks better than the first place.
   */
  metrics?: { total_keywords?: number; positions?: PositionPoint[] }
  daily_checks_state?: { enabled?: boolean }
}
export interface TrackedKeyword {
  keyword_id: string
  keyword?: string
  positions?: PositionPoint[]
  is_keyword_tracking_processing?: boolean
}

/**
 * The id is optional here but required by `listCompetitorIntersections`, so check it before asking
 * for the details.
 */
export interface Competitor {
  competitor_id?: string
  host?: string
}
export interface CompetitorOverlap {
  competitor?: Competitor
  /** The share of the customer's queries for which it ranks too. */
  overlap_percent?: number
}
/**
 * `getDomain` and `listDomains` both give this shape, the first beside a single domain and the
 * second beside the whole list.
 */
export interface TopCompetitors {
  competitors?: CompetitorOverlap[]
}
/**
 * The competitor itself lies two levels down: the host is at `competitor.competitor.host`, and
 * either level may be absent.
 */
export interface FullCompetitor {
  competitor?: CompetitorOverlap
  trackings_count?: number
}
export interface IntersectionSide {
  url?: string
  position?: number
  /** Of the search snapshot, from 0. */
  page?: number
}
/**
 * Country and region sit directly on the row, as it extends the location; in `TrackedDomain` they
 * are under `location`.
 */
export interface CompetitorIntersection extends TrackerLocation {
  keyword_id?: string
  keyword?: string
  date?: string
  search_engine?: SearchEngine
  /**
   * The customer's own side of the comparison. Its page counts from 0, as the request of
   * `getKeywordSearchSnapshot` does, so it can be passed on without adding or taking away one.
   */
  user?: IntersectionSide
  competitor?: IntersectionSide
}
export interface SearchSnapshotEntry {
  position?: number
  host?: string
  url?: string
  /** Both with HTML entities. */
  title?: string
  /**
   * The entities have to be decoded before this or the title is shown as plain text, else the
   * reader sees their codes.
   */
  content?: string
  is_user_domain?: boolean
}

export interface CustomerSetting {
  /**
   * A union of one so far. A further setting is a further member here, and `getCustomerSettings`
   * and `setCustomerSetting` both follow.
   */
  type: 'SHOW_COMPETITORS_INFO_HINT'
  bool_value?: boolean
}
export interface RankTrackerBillingSummary {
  daily_rate?: number
  keyword_check_rate?: number
  max_position?: number
  remaining_free_checks?: number
}

export interface CreateDomainRequest {
  host: string
  search_engine: SearchEngine
  /**
   * Null has to be written out: the field may be empty but not left off.
   */
  region_id: string | null
  keywords: string[]
  daily_checks_enabled: boolean
}
/** One member each. The domain "0" stands for all. */
export interface CompetitorFilter {
  /**
   * The type lets several members stand in one object, so the caller has to keep them apart. To
   * narrow by domain and by query, send two entries in `filters`: one with `by_domain_id`, one
   * with `by_query`.
   */
  by_domain_id?: { domain_id: string }
  by_host_substring?: { substring: string }
  by_query?: { query: string }
}

type CreateDomainCode = 'TRACKING_LIMIT_EXCEEDED' | 'INSUFFICIENT_FUNDS'
/**
 * Takes in the codes of `createDomain`, so a code added there is at once possible for
 * `addKeywords` too.
 */
type AddKeywordsCode = 'KEYWORDS_ALREADY_ADDED' | CreateDomainCode
type TrackDomainOnceCode = 'NO_ALLOWED_KEYWORDS' | 'SOME_KEYWORD_ALREADY_RUNNING' | 'INSUFFICIENT_FUNDS'
type XlsxReportCode = 'DOMAIN_NOT_TRACKING'
/**
 * Codes added to the lists above arrive here by themselves; a new list has to be added by hand.
 */
export type TrackerErrorCode = AddKeywordsCode | TrackDomainOnceCode | XlsxReportCode | '_'

/**
 * Both members are optional, so look at `error` before using `data`. With no code given, `never`
 * drops out of the union and '_' is the one code left.
 */
export interface TrackerReply<Data, Code extends string = never> {
  data?: Data
  error?: Refusal<Code | '_'>
}
type OfDomain = { domain_id: string }
type OfKeyword = { keyword_id: string }
/** Pages count from 0. */
type Page = { pagination: { page: number } }
/**
 * The total is a count while page numbers begin at 0, so the last page is the total minus one: 3
 * pages are 0, 1 and 2.
 */
type Paged = { pagination?: { pages_total?: number } }

/**
 * The calls marked `asRead` are POSTs that look something up. A new one of this kind needs the
 * mark, because a POST otherwise counts as a change and clears every cached reply. `repeatable`
 * stands on the two calls that set a value outright, where a second sending leaves the same state;
 * `createDomain` and `trackDomainOnce` go without it. The report may still be in progress when
 * `getDomainXlsxReport` answers, so check the status before using the url.
 */
export class TrackerServiceHttpClient extends defineService('zorun.rankTracker.v1.tracker.TrackerServiceHttpClient', {
  createDomain: post<CreateDomainRequest, TrackerReply<{ domain?: TrackedDomain }, CreateDomainCode>>(
    '/v1/rank-tracker/domains',
  ),
  validateDomain: post<{ host: string }, TrackerReply<object>>('/v1/rank-tracker/domains/validate', asRead),
  getDomain: get<
    OfDomain,
    TrackerReply<{ domain?: TrackedDomain; keywords?: TrackedKeyword[]; top_competitors?: TopCompetitors }>
  >('/v1/rank-tracker/domains/{domain_id}'),
  getDomainXlsxReport: get<
    OfDomain,
    TrackerReply<
      { status?: 'XLSX_REPORT_STATUS_IN_PROGRESS' | 'XLSX_REPORT_STATUS_GENERATED'; url?: string },
      XlsxReportCode
    >
  >('/v1/rank-tracker/domains/{domain_id}/report/xlsx'),
  listDomains: get<
    Empty,
    TrackerReply<{ domains?: TrackedDomain[]; total_keywords?: number; top_competitors?: TopCompetitors }>
  >('/v1/rank-tracker/domains'),
  removeDomain: post<OfDomain, TrackerReply<{ deleted?: boolean }>>('/v1/rank-tracker/domains/{domain_id}/remove'),
  addKeywords: post<OfDomain & { keywords: string[] }, TrackerReply<object, AddKeywordsCode>>(
    '/v1/rank-tracker/keywords',
  ),
  removeKeyword: post<OfKeyword, TrackerReply<{ deleted?: boolean }>>('/v1/rank-tracker/keywords/{keyword_id}/remove'),
  getAggregatedPositions: get<OfKeyword, TrackerReply<object>>(
    '/v1/rank-tracker/keywords/{keyword_id}/aggregated-positions',
  ),
  getDetailedPositions: post<OfKeyword, TrackerReply<object>>(
    '/v1/rank-tracker/keywords/{keyword_id}/detailed-positions',
    asRead,
  ),
  listFullCompetitors: post<
    Page & { filters: CompetitorFilter[] },
    TrackerReply<Paged & { competitors?: FullCompetitor[]; customer_host?: string; total_trackings?: number }>
  >('/v1/rank-tracker/competitors/full', asRead),
  listCompetitorIntersections: post<
    Page & { competitor_id: string; filters: CompetitorFilter[] },
    TrackerReply<Paged & { competitor?: Competitor; customer_host?: string; intersections?: CompetitorIntersection[] }>
  >('/v1/rank-tracker/competitors/intersections', asRead),
  /** The day is written "dd.MM.yyyy". */
  getKeywordSearchSnapshot: post<
    OfKeyword & Page & { selected_date: string },
    TrackerReply<Paged & { entries?: SearchSnapshotEntry[] }>
  >('/v1/rank-tracker/keywords/{keyword_id}/serp-snapshot', asRead),
  trackDomainOnce: post<OfDomain, TrackerReply<{ data?: unknown }, TrackDomainOnceCode>>(
    '/v1/rank-tracker/domains/{domain_id}/run',
  ),
  setDomainDailyChecksState: post<
    OfDomain & { enabled: boolean },
    TrackerReply<{ daily_checks_state?: { enabled?: boolean } }>
  >('/v1/rank-tracker/domains/{domain_id}/daily-checks', repeatable),
  getCountries: get<{ search_engine: SearchEngine }, TrackerReply<{ countries?: TrackerCountry[] }>>(
    '/v1/rank-tracker/countries',
  ),
  getRegions: get<{ country_id: string }, TrackerReply<{ regions?: TrackerRegion[] }>>('/v1/rank-tracker/regions'),
  getCustomerSettings: get<Empty, TrackerReply<{ settings?: CustomerSetting[] }>>('/v1/rank-tracker/settings'),
  setCustomerSetting: post<{ setting: CustomerSetting }, TrackerReply<object>>('/v1/rank-tracker/settings', repeatable),
}) {}

/**
 * The summary comes bare, without the `data` and `error` of `TrackerReply`. A class of the same
 * name exists in `service.v1`, so mind the import path.
 */
export class PlanServiceHttpClient extends defineService('zorun.rankTracker.v1.plan.PlanServiceHttpClient', {
  getCustomerBillingSummary: get<Empty, RankTrackerBillingSummary>('/v1/rank-tracker/plan/billing-summary', aboutMoney),
}) {}
