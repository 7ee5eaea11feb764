/*
 * Declares four services below one base path, together with the shapes that pass through them. A
 * check goes from `validateAnalysis` to `runAnalysis`, whose reply may bring a `domain_id`; that
 * id opens the domain, its aggregates and its pages, a `page_id` opens the analyses of one page,
 * and both page and analysis id open the detailed checks. The lists share `ListRequest` and
 * `ListReply`, which differ from call to call in their filters, order keys and items. Analyzer and
 * schedule replies are wrapped in `Reply`, while the billing summary comes bare and has no
 * `error`.
 */
import { aboutMoney, asRead, defineService, get, post, repeatable, type Empty, type Refusal } from './defineService'

/**
 * The paths are put together while the module loads, so this has to stand above the services: a
 * `const` read before its line throws.
 */
const base = '/v2/site-analyzer'

/**
 * Both members are optional, so neither may be taken for granted. Without a second argument `Code`
 * is `never` and adds nothing to the union, leaving "_" and "INTERNAL_ERROR"; `Reply<Empty,
 * StartErrorCode>` has "INVALID_URL" and "ALREADY_PROCESSING" as well.
 */
type Reply<Data, Code extends string = never> = { data?: Data; error?: Refusal<'_' | 'INTERNAL_ERROR' | Code> }

/**
 * Serves the analyses of whole domains, those of single pages and the filters of both lists, so a
 * new value touches all of them.
 */
export type AnalysisStatus = 'PROCESSING' | 'COMPLETED' | 'ERROR' | 'CANCELLED'
/**
 * Belongs to one check. It has no value in common with `AnalysisStatus`, so the two can't be
 * compared or share a table of labels.
 */
export type FactorStatus = 'PASSED' | 'FAILED' | 'WARNING' | 'IN_PROGRESS' | 'ABORTED'
/**
 * The sitemap generator has a type of the same name with other values: "WEEK" here is "WEEKLY"
 * there, and "DAILY" is missing here.
 */
export type ScheduleInterval = 'NOT_SPECIFIED' | 'WEEK' | 'TWO_WEEKS' | 'MONTH'
export type OrderDirection = 'ASC' | 'DESC'
/** Of what the back end prepares on request. */
export type PreparationStatus = '_' | 'PROCESSING' | 'COMPLETED'

/**
 * Exists for the compiler alone: an id that is not in this list still arrives at run time, so a
 * lookup by id needs an answer for the unknown.
 */
export type FactorId =
  | 'ALT_TEXTS'
  | 'BANNED_RKN_URL'
  | 'BREADCRUMB_SCHEMA'
  | 'BROWSER_PAGE_CACHING'
  | 'CANONICAL'
  | 'CONTACT_INFO'
  | 'CONTENT_AUTHOR'
  | 'CONTENT_ENCODING'
  | 'CONTENT_UPDATE_DATE'
  | 'CUMULATIVE_LAYOUT_SHIFT'
  | 'DESCRIPTION'
  | 'EXTENDED_SCHEMA_MARKUP'
  | 'EXTERNAL_SCRIPTS'
  | 'FAQ_BLOCKS'
  | 'FIRST_CONTENTFUL_PAINT'
  | 'FORMS_SECURITY'
  | 'H1'
  | 'HSTS_AND_HTTPS'
  | 'HTML_LANG_ATTRIBUTE'
  | 'HTML_SIZE'
  | 'HTTPS_AND_CERTIFICATE'
  | 'HTTP_STATUSES'
  | 'IMAGES_LAZY_LOADING'
  | 'IMAGE_FORMATS'
  | 'IMPORTANT_PAGES_IN_SITEMAP'
  | 'INFORMATION_SOURCES'
  | 'INTERNAL_LINKS'
  | 'KEY_ELEMENTS'
  | 'LARGEST_CONTENTFUL_PAINT'
  | 'LAST_MODIFIED_HEADERS'
  | 'LINKS_TEXTS'
  | 'META_ROBOTS'
  | 'MIXED_CONTENT'
  | 'MOBILE_FRIENDLY_FONTS'
  | 'MOBILE_FRIENDLY_META'
  | 'OPEN_GRAPH_AND_TWITTER_CARDS'
  | 'PAGE_ENCODING'
  | 'PRIVACY_POLICY'
  | 'RANK_TRACKER_PROMOTING'
  | 'REDIRECTS_CHAINS'
  | 'RESOURCE_COUNT'
  | 'ROBOTS_TXT'
  | 'SECURITY_HTTP_HEADERS'
  | 'SEMANTIC_STRUCTURE'
  | 'SITEMAP'
  | 'SITEMAP_BLOCKED_PAGES'
  | 'SITEMAP_UPDATE_DATE'
  | 'SITE_OWNER'
  | 'SLASH_IN_CANONICAL'
  | 'SPEED_INDEX'
  | 'STRUCTURED_DATA'
  | 'SYMBOLS_IN_URL'
  | 'TABLES'
  | 'TEXT_LENGTH'
  | 'TITLE'
  | 'TOTAL_BLOCKING_TIME'
  | 'TOUCH_ICONS'
  | 'UNIFIED_ROBOTS_TXT'
  | 'URL_DUPLICATES'
  | 'URL_LENGTH'
  | 'USERS_FEEDBACK'
  | 'VIEWPORT'

/**
 * Apart from "UNKNOWN_REASON", a reason begins with the `FactorId` it explains:
 * "LINKS_TEXTS_SOURCE_UNAVAILABLE" goes with "LINKS_TEXTS".
 */
export type Reason =
  | 'UNKNOWN_REASON'
  | 'LINKS_TEXTS_GENERIC_ANCHOR_TEXT_RATIO_TOO_HIGH'
  | 'LINKS_TEXTS_SOURCE_UNAVAILABLE'
  | 'MOBILE_FRIENDLY_FONTS_TOO_SMALL'
  | 'MOBILE_FRIENDLY_FONTS_SOURCE_UNAVAILABLE'

/**
 * Names come as an array of these, one language each, so a reader searches by `locale` and can
 * fall back on "RU".
 */
export interface LocalizedText {
  /** "RU" is always there. */
  locale?: string
  value?: string
}
export interface Factor {
  factor_id?: FactorId
  name?: LocalizedText[]
}
export interface Check extends Factor {
  status?: FactorStatus
  reason?: Reason
  /**
   * Several entries may come, and in each of them any field may be missing; `sample` is a single
   * text, `samples` wraps a list of them.
   */
  variables?: {
    sample?: string
    json?: string
    status_code?: number
    threshold?: number
    samples?: { values?: string[] }
  }[]
}
export interface FactorsGroup {
  name?: LocalizedText[]
  checks?: Check[]
}
/**
 * A list of pairs and not a record, so a count is found by searching for its `status`, and the
 * search may find nothing.
 */
export interface FactorCounter {
  status?: FactorStatus
  count?: number
}

export interface Schedule {
  interval?: ScheduleInterval
}
export interface DomainAnalysisSummary {
  status?: AnalysisStatus
  started_at?: string
  /** Of a finished analysis: its end. */
  updated_at?: string
  /**
   * With 30 pages "FINISHED" and 10 "PROCESSING", 30 of 40 are done, or 75 percent. A list that is
   * empty or absent gives a total of 0, which must not become a divisor.
   */
  pages_counters?: { progress_statuses?: { status?: 'FINISHED' | 'PROCESSING'; page_count?: number }[] }
  /** What concerns the site as a whole; only `getDomain` may bring these two. */
  score?: number
  factors_groups?: FactorsGroup[]
}
/**
 * Both `listDomains` and `getDomain` bring this shape, so the type doesn't tell them apart: a
 * missing `score` from the list is not a score of 0.
 */
export interface DomainEntry {
  domain?: { domain_id?: string; url?: { host?: string }; schedule?: Schedule }
  summary?: DomainAnalysisSummary
}

export interface Page {
  page_id?: string
  /** The path of the site's root is empty. */
  url?: { host?: string; path?: string }
}
export interface PageAnalysisSummary {
  /**
   * Goes into `getPageAnalysis` under the name `analysis_id`.
   */
  page_analysis_id?: string
  status?: AnalysisStatus
  started_at?: string
  updated_at?: string
  /** 0 to 100. */
  score?: number
  factor_counters?: FactorCounter[]
}
export interface DomainPage {
  page?: Page
  last_page_analysis?: PageAnalysisSummary
}
/**
 * When `last_analysis.analysis_id` differs from the summary's `page_analysis_id`, the analysis
 * shown is not the newest one.
 */
export interface PageAnalysis {
  analysis_summary?: PageAnalysisSummary
  /** The newest analysis of the same page. */
  last_analysis?: { analysis_id?: string; started_at?: string }
  page?: Page
  factors_groups?: FactorsGroup[]
}

export interface Aggregates {
  /**
   * Tells whether the figures are ready. They are optional, so a reply with "PROCESSING" may come
   * without them and the call has to be made again.
   */
  status?: PreparationStatus
  factors?: { group?: string; name?: LocalizedText[]; checks?: (Check & { page_count?: number })[] }[]
  pages_without_errors?: number
  pages_with_errors?: number
  pages_with_warnings?: number
  total_pages?: number
}

/**
 * Without conditions `filters` is an empty array, not left out. Two conditions take two elements:
 * `[{ by_has_errors: { enabled: true } }, { by_page_substring: { substring: 'blog' } }]`.
 */
export interface ListRequest<Filter, Key> {
  /** One condition each. */
  filters: Filter[]
  order_by: { key: Key | 'KEY_UNSPECIFIED'; direction: OrderDirection }
  /** Counted from 0. */
  pagination: { page: number }
}
/**
 * `pages_total` is a count while the requested `page` starts at 0: of 3 pages the last is `page:
 * 2`.
 */
export interface ListReply<Item> {
  items?: Item[]
  pagination?: { pages_total?: number }
}

export type PageOrderKey =
  | 'PAGE_URL'
  | 'LAST_ANALYSIS_CRITICAL_ERRORS'
  | 'LAST_ANALYSIS_WARNINGS'
  | 'LAST_ANALYSIS_SCORE'
  | 'LAST_ANALYSIS_STATUS'
  | 'LAST_ANALYSIS_STARTED_AT'
export interface PageFilter {
  by_page_substring?: { substring: string }
  by_has_errors?: { enabled: boolean }
  by_has_warnings?: { enabled: boolean }
  by_last_analysis_status?: { status: AnalysisStatus[] }
  by_factors?: { factor_id: FactorId[] }
}
export interface AnalysisFilter {
  /** "yyyy-MM-dd" */
  by_started_at?: { from: string; to: string }
  by_status?: { status: AnalysisStatus[] }
}

/**
 * Shared by the validation and the run. The run can also answer "INSUFFICIENT_FUNDS", so passing
 * the validation doesn't promise a start.
 */
export type StartErrorCode = 'INVALID_URL' | 'ALREADY_PROCESSING'
type OfDomain = { domain_id: string }

/**
 * Queries that need a body go out as POST with `asRead`; `runAnalysis` and `cancelLastAnalysis`
 * change something and go without it. The calls for aggregates and the report carry `domain_id` in
 * the body, as their paths have no place for it.
 */
export const AnalyzerServiceHttpClient = defineService('zorun.siteAnalyzer.v2.analyzer.AnalyzerServiceHttpClient', {
  runAnalysis: post<
    { url: string; options: { schedule_interval: ScheduleInterval } },
    Reply<Partial<OfDomain>, StartErrorCode | 'INSUFFICIENT_FUNDS'>
  >(`${base}/analyze/run`),
  validateAnalysis: post<{ url: string }, Reply<Empty, StartErrorCode>>(`${base}/analyze/validate`, asRead),
  cancelLastAnalysis: post<OfDomain, Reply<Partial<OfDomain>, 'NOT_FOUND' | 'NOT_PROCESSING'>>(
    `${base}/domain/{domain_id}/cancel`,
  ),
  getDomain: get<OfDomain, Reply<DomainEntry, 'NOT_FOUND'>>(`${base}/domain/{domain_id}`),
  getDomainLastAnalysisAggregates: post<OfDomain, Reply<Aggregates, 'NOT_FOUND'>>(`${base}/domain/aggregates`, asRead),
  getDomainLastAnalysisXlsxReport: post<OfDomain, Reply<{ status?: PreparationStatus; url?: string }, 'NOT_FOUND'>>(
    `${base}/domain/aggregates/report/xlsx`,
    asRead,
  ),
  listDomains: post<ListRequest<{ by_domain_substring: { substring: string } }, 'FQDN'>, Reply<ListReply<DomainEntry>>>(
    `${base}/domain/list`,
    asRead,
  ),
  getDomainsStatuses: post<Empty, Reply<{ items?: { status?: AnalysisStatus; count?: number }[] }>>(
    `${base}/domain/statuses`,
    asRead,
  ),
  listDomainPages: post<
    OfDomain & ListRequest<PageFilter, PageOrderKey>,
    Reply<ListReply<DomainPage> & { factors?: Factor[] }>
  >(`${base}/domain/{domain_id}/pages`, asRead),
  listPageAnalyses: post<
    { page_id: string } & ListRequest<AnalysisFilter, 'STARTED_AT'>,
    Reply<
      ListReply<PageAnalysisSummary> & {
        /**
         * Stands beside the items because a `PageAnalysisSummary` doesn't say which page it
         * belongs to.
         */
        page?: Page
        first_analysis?: { updated_at?: string }
        last_analysis?: { updated_at?: string }
      }
    >
  >(`${base}/page/{page_id}/analyses`, asRead),
  getPageAnalysis: get<{ page_id: string; analysis_id: string }, Reply<PageAnalysis, 'NOT_FOUND'>>(
    `${base}/page/{page_id}/analysis/{analysis_id}`,
  ),
})

/**
 * `type` says which setting it is. A `bool_value` of false is a value of its own, different from a
 * missing one.
 */
export interface CustomerSetting {
  type?: 'SHOW_NEXT_STEPS_BANNER'
  bool_value?: boolean
}
type SettingsErrorCode = 'CODE_UNSPECIFIED' | 'UNEXPECTED_ERROR'
/**
 * For writing; the type above, one letter longer, is for reading and is contained in this one.
 */
type SettingErrorCode =
  | SettingsErrorCode
  | 'NEED_TO_SPECIFY_ARGUMENTS'
  | 'SETTING_TYPE_INVALID'
  | 'SETTING_VALUE_INVALID'

export const SettingsServiceHttpClient = defineService('zorun.siteAnalyzer.v2.settings.SettingsServiceHttpClient', {
  getCustomerSettings: get<Empty, { data?: { settings?: CustomerSetting[] }; error?: Refusal<SettingsErrorCode> }>(
    `${base}/settings`,
  ),
  setCustomerSetting: post<{ setting: CustomerSetting }, { data?: Empty; error?: Refusal<SettingErrorCode> }>(
    `${base}/settings`,
    repeatable,
  ),
})

/**
 * Complete here, but the service returns a `Partial` of it, so a caller has to deal with missing
 * figures before using it as this type.
 */
export interface BillingSummary {
  remaining_free_domain_checks: number
  /** Roubles for one check of one site. */
  domain_analysis_rate: number
  page_limit_per_domain: number
}

export const PlanServiceHttpClient = defineService('zorun.siteAnalyzer.v2.plan.PlanServiceHttpClient', {
  getCustomerBillingSummary: get<Empty, Partial<BillingSummary>>(`${base}/plan/billing-summary`, aboutMoney),
})

export const ScheduleServiceHttpClient = defineService('zorun.siteAnalyzer.v2.schedule.ScheduleServiceHttpClient', {
  /** "NOT_SPECIFIED" switches the automatic check off; the reply then has no schedule. */
  manageSchedule: post<OfDomain & { interval: ScheduleInterval }, Reply<{ schedule?: Schedule }, 'NOT_FOUND'>>(
    `${base}/schedule`,
    repeatable,
  ),
})
