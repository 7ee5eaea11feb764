/*
 * Starts and cancels analyses of sites and answers with their state, pages, checks, reports,
 * settings and schedules. The last entry in a site's runs counts as its newest analysis, and most
 * answers are worked out from it on request. Lists share one path: filter, then sort and cut a
 * page with paged. The spreadsheet takes three calls: two for the report, the second of which
 * returns a link, and one to the file route that builds it. Free checks and settings are kept per
 * world, apart from the sites.
 */
import writeXlsxFile from 'write-excel-file/node'
import {
  AnalyzerServiceHttpClient,
  PlanServiceHttpClient,
  ScheduleServiceHttpClient,
  SettingsServiceHttpClient,
} from '@/service-definitions/siteAnalyzer.v2'
import type {
  Check,
  CustomerSetting,
  DomainEntry,
  ListRequest,
  PageFilter,
  ScheduleInterval,
} from '@/service-definitions/siteAnalyzer.v2'
import { canAfford } from '../cloud/account'
import {
  analysisOf,
  analyzedSites,
  countOf,
  endRun,
  pagesOf,
  scoreOf,
  shareDone,
  startRun,
  timesOf,
  type Site,
} from '../seo/analyzedSites'
import { factorGroups } from '../seo/analyzerFactors'
import { moscowTime } from '../server/dates'
import { implement, implementPath } from '../server/implement'
import { nextId, worldState, type World } from '../server/world'

const rate = 150
const account = worldState(({ kind }) => ({ freeChecks: kind === 'demo' ? 2 : 0, settings: [] as CustomerSetting[] }))

const refusal = <Code extends string>(code: Code) => ({ error: { code } })
/**
 * Ids are compared as text, so a number or undefined matches no site.
 */
const siteOf = (world: World, id: unknown) => analyzedSites(world).find((site) => String(site.id) === id)
const pageOf = (world: World, id: string) =>
  analyzedSites(world)
    .flatMap(pagesOf)
    .find(({ page }) => page.page_id === id)
const lastRun = (site?: Site) => site?.runs.at(-1)
/**
 * An unspecified interval becomes undefined, and the callers treat that differently: runAnalysis
 * keeps the schedule the site had, manageSchedule removes it.
 */
const scheduleOf = (interval: ScheduleInterval) => (interval === 'NOT_SPECIFIED' ? undefined : { interval })
const isProblem = ({ status }: Check) => status === 'FAILED' || status === 'WARNING'
/**
 * The site needs at least one run, because the last one is passed on without a test.
 */
const lastAnalyses = (site: Site) =>
  pagesOf(site).map((page) => ({ page: page.page, ...analysisOf(page, lastRun(site)!) }))
type Analysed = ReturnType<typeof lastAnalyses>[number]

/**
 * Pages count from zero: with a size of 10, page 2 holds the items at 20 to 29, and 21 items make
 * 3 pages. A page past the end is empty, and an empty list has 0 pages. Values are compared as
 * text with numeric order, so 9 comes before 10. The sort works on a copy, which leaves the
 * caller's list in its order.
 */
function paged<Item>(
  items: Item[],
  request: ListRequest<unknown, string>,
  size: number,
  valueOf: (item: Item) => string | number,
) {
  const direction = request.order_by.direction === 'ASC' ? 1 : -1
  const sorted = items.toSorted(
    (a, b) => direction * String(valueOf(a)).localeCompare(String(valueOf(b)), 'en', { numeric: true }),
  )
  const start = request.pagination.page * size
  return { items: sorted.slice(start, start + size), pagination: { pages_total: Math.ceil(items.length / size) } }
}

function entryOf(site: Site): DomainEntry {
  const domain = { domain_id: String(site.id), url: { host: site.host }, schedule: site.schedule }
  const run = lastRun(site)
  if (!run) return { domain }
  // Rounding down keeps a page unfinished until it is wholly done, and the rest is derived from
  // it, so the two counts add up to pageCount. A third of 100 pages gives 33 finished and 67 in
  // processing.
  const finished = Math.floor(shareDone(run) * site.pageCount)
  const progress_statuses = [
    { status: 'FINISHED' as const, page_count: finished },
    { status: 'PROCESSING' as const, page_count: site.pageCount - finished },
  ]
  return { domain, summary: { status: run.status, ...timesOf(run), pages_counters: { progress_statuses } } }
}

/**
 * Reduces what was typed to a host and finds the site that has it. An address without a scheme
 * gets https first, as it would not parse otherwise. Text that cannot be parsed gives an empty
 * host, which the pattern refuses, as it does a name without a dot such as localhost. A valid host
 * that is not yet known comes back with neither site nor code.
 */
function judge(world: World, url: string) {
  const host = URL.parse(url.includes('://') ? url : `https://${url}`)?.hostname ?? ''
  const site = analyzedSites(world).find((known) => known.host === host)
  if (!/^([\w-]+\.)+[\w-]{2,}$/.test(host) || host === 'invalid.example') return { host, code: 'INVALID_URL' as const }
  return { host, site, code: lastRun(site)?.status === 'PROCESSING' ? ('ALREADY_PROCESSING' as const) : undefined }
}

/**
 * The parts given in one filter must all hold, and a part left out passes. For factors, one listed
 * factor that failed or warned on the page is enough.
 */
const fits = ({ page, summary, checks }: Analysed, filter: PageFilter) =>
  (!filter.by_page_substring || page.url.path.includes(filter.by_page_substring.substring)) &&
  (!filter.by_has_errors || countOf(checks, 'FAILED') > 0) &&
  (!filter.by_has_warnings || countOf(checks, 'WARNING') > 0) &&
  (!filter.by_last_analysis_status || filter.by_last_analysis_status.status.includes(summary.status)) &&
  (!filter.by_factors ||
    checks.some((check) => isProblem(check) && filter.by_factors!.factor_id.includes(check.factor_id!)))

/**
 * The keys are the order names that requests send. For any other name listDomainPages falls back
 * to the start time of the analysis.
 */
const pageOrders: Record<string, (analysed: Analysed) => string | number> = {
  PAGE_URL: ({ page }) => page.url.path,
  LAST_ANALYSIS_CRITICAL_ERRORS: ({ checks }) => countOf(checks, 'FAILED'),
  LAST_ANALYSIS_WARNINGS: ({ checks }) => countOf(checks, 'WARNING'),
  LAST_ANALYSIS_SCORE: ({ summary }) => summary.score,
  LAST_ANALYSIS_STATUS: ({ summary }) => summary.status,
}

function aggregatesOf(site: Site) {
  const pages = lastAnalyses(site)
  const all = pages.flatMap(({ checks }) => checks)
  const pagesWith = (status: 'FAILED' | 'WARNING') => pages.filter(({ checks }) => countOf(checks, status)).length
  // The first group is left out here; getDomain is the call that returns the first group, taken
  // from one page.
  const factors = factorGroups.slice(1).map(({ group, name, factors: own }) => ({
    group,
    name,
    checks: own.map((factor) => {
      const checks = all.filter(({ factor_id }) => factor_id === factor.factor_id)
      // The worst result decides, and only its checks are counted: 3 failed, 5 warnings and 82
      // passed give FAILED with a count of 3.
      const status = (['FAILED', 'WARNING'] as const).find((bad) => countOf(checks, bad)) ?? ('PASSED' as const)
      return { ...factor, status, page_count: countOf(checks, status) }
    }),
  }))
  return {
    factors,
    total_pages: pages.length,
    pages_with_errors: pagesWith('FAILED'),
    pages_with_warnings: pagesWith('WARNING'),
    pages_without_errors: pages.length - pagesWith('FAILED'),
  }
}

/** A report is ready when it is asked for the second time. */
function prepared<Data>(site: Site | undefined, report: 'xlsx' | 'aggregates', make: (site: Site) => Data) {
  const run = lastRun(site)
  if (!site || run?.status !== 'COMPLETED') return refusal('NOT_FOUND')
  return {
    data: ++run.asked[report] < 2 ? { status: 'PROCESSING' as const } : { status: 'COMPLETED' as const, ...make(site) },
  }
}

const analyzer = implement(AnalyzerServiceHttpClient, {
  validateAnalysis({ url }, world) {
    const { code } = judge(world, url)
    return code ? refusal(code) : {}
  },
  runAnalysis({ url, options }, world) {
    // The new site is only a draft for a host that judge did not find. It joins the list after the
    // refusals below, so a refused request leaves no site behind.
    const { host, code, site = { id: nextId(), host, pageCount: 0, runs: [] } as Site } = judge(world, url)
    if (code) return refusal(code)
    // Free checks are used up first, and the funds are looked at only when none are left.
    if (account(world).freeChecks) account(world).freeChecks--
    else if (!canAfford(world, rate)) return refusal('INSUFFICIENT_FUNDS')
    if (!analyzedSites(world).includes(site)) analyzedSites(world).push(site)
    // Only a site that has no page count yet gets 90; a repeated analysis keeps the count it had.
    site.pageCount ||= 90
    site.schedule = scheduleOf(options.schedule_interval) ?? site.schedule
    startRun(world, site)
    return { data: { domain_id: String(site.id) } }
  },
  cancelLastAnalysis({ domain_id }, world) {
    const run = lastRun(siteOf(world, domain_id))
    // A site that has never run and an unknown site both give NOT_FOUND, while a run that has
    // already ended gives NOT_PROCESSING.
    if (run?.status !== 'PROCESSING') return refusal(run ? 'NOT_PROCESSING' : 'NOT_FOUND')
    endRun(run, 'CANCELLED')
    return { data: { domain_id } }
  },
  getDomain({ domain_id }, world) {
    const site = siteOf(world, domain_id)
    if (!site) return refusal('NOT_FOUND')
    const { domain, summary } = entryOf(site)
    // The older analyses of the archive have neither score nor checks of the site as a whole.
    if (summary?.status !== 'COMPLETED' || site.host.startsWith('archive')) return { data: { domain, summary } }
    // The first page stands for the whole site: the score comes from its checks, and only its
    // first group is returned. This relies on a completed site having at least one page.
    const { groups, checks } = lastAnalyses(site)[0]!
    return { data: { domain, summary: { ...summary, score: scoreOf(checks), factors_groups: groups.slice(0, 1) } } }
  },
  getDomainLastAnalysisAggregates: ({ domain_id }, world) =>
    prepared(siteOf(world, domain_id), 'aggregates', aggregatesOf),
  getDomainLastAnalysisXlsxReport: ({ domain_id }, world) =>
    prepared(siteOf(world, domain_id), 'xlsx', ({ id, host }) => ({
      url: `/v2/site-analyzer/files/${id}/${host}.xlsx`,
    })),
  listDomains(request, world) {
    // The text searched for is put in lower case because parsed hosts are in lower case. Without
    // filters every site is found.
    const found = analyzedSites(world).filter(({ host }) =>
      request.filters.every(({ by_domain_substring }) => host.includes(by_domain_substring.substring.toLowerCase())),
    )
    const { items, pagination } = paged(found, request, 10, ({ host }) => host)
    return { data: { items: items.map(entryOf), pagination } }
  },
  getDomainsStatuses(_, world) {
    // A site without a run adds an empty list, which flatMap drops, so it is not counted under any
    // status.
    const statuses = analyzedSites(world).flatMap((site) => lastRun(site)?.status ?? [])
    const items = [...new Set(statuses)].map((status) => ({
      status,
      count: statuses.filter((other) => other === status).length,
    }))
    return { data: { items } }
  },
  listDomainPages(request, world) {
    const site = siteOf(world, request.domain_id)
    const all = site ? lastAnalyses(site) : []
    const found = all.filter((page) => request.filters.every((filter) => fits(page, filter)))
    const { items, pagination } = paged(
      found,
      request,
      20,
      pageOrders[request.order_by.key] ?? (({ summary }) => summary.started_at),
    )
    // Collected from all pages, not from the filtered ones, so the factors on offer do not shrink
    // when a filter narrows the list.
    const problems = new Set(all.flatMap(({ checks }) => checks.filter(isProblem).map(({ factor_id }) => factor_id)))
    return {
      data: {
        items: items.map(({ page, summary }) => ({ page, last_page_analysis: summary })),
        factors: factorGroups.flatMap(({ factors }) => factors).filter(({ factor_id }) => problems.has(factor_id)),
        pagination,
      },
    }
  },
  listPageAnalyses(request, world) {
    const page = pageOf(world, request.page_id)
    if (!page) return { data: {} }
    const all = page.site.runs.map((run) => analysisOf(page, run).summary)
    const found = all.filter(({ status, started_at }) => {
      // Days are compared as text by their first ten characters, and both ends of the span are
      // included.
      const day = moscowTime(new Date(started_at).getTime()).slice(0, 10)
      return request.filters.every(
        ({ by_status, by_started_at: span }) =>
          (!by_status || by_status.status.includes(status)) && (!span || (span.from <= day && day <= span.to)),
      )
    })
    const rows = paged(found, request, 10, ({ started_at }) => started_at)
    // The first and the last analysis are taken from all runs, so neither filters nor paging
    // change them.
    return { data: { page: page.page, first_analysis: all[0], last_analysis: all.at(-1), ...rows } }
  },
  getPageAnalysis({ page_id, analysis_id }, world) {
    const page = pageOf(world, page_id)
    // The run is sought among those of the page's own site, so an analysis of another site is not
    // found.
    const run = page?.site.runs.find(({ id }) => String(id) === analysis_id)
    if (!page || !run) return refusal('NOT_FOUND')
    const { summary, groups } = analysisOf(page, run)
    const newest = lastRun(page.site)!
    const last_analysis = { analysis_id: String(newest.id), started_at: timesOf(newest).started_at }
    return { data: { page: page.page, analysis_summary: summary, factors_groups: groups, last_analysis } }
  },
})

export default [
  ...analyzer,
  ...implement(SettingsServiceHttpClient, {
    getCustomerSettings: (_, world) => ({ data: { settings: account(world).settings } }),
    setCustomerSetting({ setting }, world) {
      if (setting?.type !== 'SHOW_NEXT_STEPS_BANNER') return refusal('SETTING_TYPE_INVALID')
      // The list is replaced, not extended, so it holds at most one setting however often it is
      // set.
      account(world).settings = [setting]
      return {}
    },
  }),
  ...implement(PlanServiceHttpClient, {
    getCustomerBillingSummary: (_, world) => ({
      remaining_free_domain_checks: account(world).freeChecks,
      domain_analysis_rate: rate,
      page_limit_per_domain: 10_000,
    }),
  }),
  ...implement(ScheduleServiceHttpClient, {
    manageSchedule({ domain_id, interval }, world) {
      const site = siteOf(world, domain_id)
      if (!site) return refusal('NOT_FOUND')
      site.schedule = scheduleOf(interval)
      return { data: { schedule: site.schedule } }
    },
  }),
  ...implementPath('GET', '/v2/site-analyzer/files/{id}/{name}', ({ id }, world, call) => {
    // An unknown site gives a 404. Each failed or warned check becomes one row, so a page without
    // problems does not appear, and an empty path is written as a slash.
    const rows = lastAnalyses(siteOf(world, id) ?? call.fail(404)).flatMap(({ page, checks }) =>
      checks.filter(isProblem).map(({ name, status }) => [page.url.path || '/', name![0]!.value!, status!]),
    )
    call.setHeader('content-type', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
    return writeXlsxFile([['Страница', 'Проверка', 'Результат'], ...rows]).toBuffer()
  }),
]
