/*
 * Plays the service that tracks a site's positions in search results: sites, their keywords,
 * competitors, settings and the spreadsheet report. The state lives in the world's rankings, and
 * the methods change it in place, so a later call sees what an earlier one did. Whatever starts
 * new checks goes through pay first, then hands the words to check. The reading methods derive
 * their replies from the stored positions, in which index 0 is today and higher indexes are days
 * further back. Refusals are returned as replies, so each method has to return what refuse gives.
 */
import writeExcelFile from 'write-excel-file/node'
import {
  PlanServiceHttpClient,
  TrackerServiceHttpClient,
  type CompetitorFilter,
} from '@/service-definitions/rankTracker.v1'
import { canAfford } from '../cloud/account'
import {
  check,
  competitors,
  countries,
  locationOf,
  maxPosition,
  newSite,
  newWord,
  rankings,
  resultsPerPage,
  searchResults,
  toDomain,
  toKeyword,
  type TrackedSite,
} from '../account/rankings'
import { day, russianDay } from '../server/dates'
import { implement, implementPath, refuse } from '../server/implement'
import type { World } from '../server/world'

/**
 * The price of one keyword check once the free ones are used up; the billing summary reports the
 * same number.
 */
const rate = 2.5
/**
 * Counts the keywords of all the customer's sites together, not of one site.
 */
const keywordLimit = 500

const findSite = (world: World, id: unknown) => rankings(world).sites.find((site) => site.id === id)
/**
 * Each word stays paired with its site, so that finding a word by its id also tells which site
 * holds it.
 */
const wordsOf = (sites: TrackedSite[]) => sites.flatMap((site) => site.words.map((word) => ({ site, word })))
const findWord = (world: World, id: string) => wordsOf(rankings(world).sites).find(({ word }) => word.id === id)
/**
 * Keeps the words that have a position today. A null or missing first entry drops the word, even
 * if earlier days have positions.
 */
const rankedWords = (sites: TrackedSite[]) => wordsOf(sites).filter(({ word }) => word.positions[0])
const topOf = (sites: TrackedSite[]) =>
  rankedWords(sites).length ? { competitors: competitors.slice(0, 4) } : undefined
/**
 * Unlike rankedWords, this accepts a position from any day, so a report can be had for a site that
 * has dropped out of the results today.
 */
const hasData = ({ words }: TrackedSite) => words.some(({ positions }) => positions.some((one) => one !== null))

/** The free checks go first. */
function pay(world: World, checks: number) {
  // With 5 free checks and 8 wanted, 3 are to be paid, and canAfford is asked about 3 * 2.5 = 7.5.
  // If the answer is yes, the free checks fall to 0.
  const own = rankings(world)
  const free = Math.min(own.freeChecks, checks)
  // Leaving here keeps the free checks as they were, so a refused request uses up nothing.
  if (!canAfford(world, (checks - free) * rate)) return false
  own.freeChecks -= free
  return true
}
function additionFault(world: World, keywords: string[]) {
  // The limit is checked before pay, so that an addition over it costs no free checks. With 495
  // keywords, 5 more make 500 and pass, while 6 more are refused.
  if (wordsOf(rankings(world).sites).length + keywords.length > keywordLimit) return 'TRACKING_LIMIT_EXCEEDED'
  // No fault means that the checks have already been paid for. Call this once per addition, after
  // all the other checks and right before the words are stored.
  return pay(world, keywords.length) ? undefined : 'INSUFFICIENT_FUNDS'
}

/**
 * Pages count from 0: of 45 rows at 20 a page, page 2 holds the last 5 and pages_total is 3. A
 * page past the end is empty, and no rows at all give 0 pages.
 */
const pageOf = <Row>(rows: Row[], page: number, size = 20) => ({
  rows: rows.slice(page * size, (page + 1) * size),
  pagination: { pages_total: Math.ceil(rows.length / size) },
})

function readFilters(world: World, filters: CompetitorFilter[]) {
  // The filters come as a list of objects with one kind in each; merging them gives a single
  // object, in which the later of two of the same kind wins.
  const all: CompetitorFilter = Object.assign({}, ...filters)
  // Without a domain filter, or with an unknown id, no site is found: the words of all sites are
  // then taken and customer_host stays undefined.
  const site = findSite(world, all.by_domain_id?.domain_id)
  return {
    customer_host: site?.host,
    ranked: rankedWords(site ? [site] : rankings(world).sites),
    text: (all.by_host_substring?.substring ?? all.by_query?.query ?? '').toLowerCase(),
  }
}

/**
 * Answers both the aggregated and the detailed request, which here give the same data.
 */
function positionsOf({ keyword_id }: { keyword_id: string }, world: World) {
  const found = findWord(world, keyword_id)
  return found ? { data: { positions: toKeyword(found.word).positions } } : refuse('_')
}

export default [
  ...implement(TrackerServiceHttpClient, {
    createDomain({ host, search_engine: engine, region_id: regionId, keywords, daily_checks_enabled: isDaily }, world) {
      // Has to come before the site is built, since it both checks the limit and takes the free
      // checks.
      const fault = additionFault(world, keywords)
      if (fault) return refuse(fault)
      const words = keywords.map((text) => newWord(text))
      const site = newSite(host.trim().toLowerCase(), words, { engine, regionId, isDaily, createdAt: Date.now() })
      // New sites go to the front, so listDomains shows the latest first.
      rankings(world).sites.unshift(site)
      check(world, words, 20_000)
      return { data: { domain: toDomain(site) } }
    },
    // At least one dot is needed and a last part of two or more characters, in letters of any
    // script: "пример.рф" passes, "localhost" does not. The name invalid.example fits the pattern
    // and is refused on purpose by name.
    validateDomain: ({ host }) =>
      /^([\p{L}\d-]+\.)+[\p{L}\d-]{2,}$/u.test(host.trim()) && host !== 'invalid.example' ? {} : refuse('_'),
    getDomain({ domain_id }, world) {
      const site = findSite(world, domain_id)
      if (!site) return refuse('_')
      return { data: { domain: toDomain(site), keywords: site.words.map(toKeyword), top_competitors: topOf([site]) } }
    },
    getDomainXlsxReport({ domain_id }, world) {
      const site = findSite(world, domain_id)
      // Asked before the counter below moves, so questions about a site without data do not bring
      // its report any nearer.
      if (!site || !hasData(site)) return refuse('DOMAIN_NOT_TRACKING')
      // The report is ready when the count is divisible by 3: counting from 0, the first two
      // questions hear that it is in progress and the third gets the link. The counter goes on, so
      // the fourth waits again.
      if (++site.reportQuestions % 3) return { data: { status: 'XLSX_REPORT_STATUS_IN_PROGRESS' } }
      return {
        data: { status: 'XLSX_REPORT_STATUS_GENERATED', url: `/v1/rank-tracker/reports/${site.id}/positions.xlsx` },
      }
    },
    listDomains(_, world) {
      const { sites } = rankings(world)
      return {
        data: { domains: sites.map(toDomain), total_keywords: wordsOf(sites).length, top_competitors: topOf(sites) },
      }
    },
    removeDomain({ domain_id }, world) {
      if (!findSite(world, domain_id)) return refuse('_')
      rankings(world).sites = rankings(world).sites.filter(({ id }) => id !== domain_id)
      return { data: { deleted: true } }
    },
    addKeywords({ domain_id, keywords }, world) {
      const site = findSite(world, domain_id)
      if (!site) return refuse('_')
      // One known keyword refuses the whole batch, and it does so before additionFault, so nothing
      // is spent on it.
      if (site.words.some(({ text }) => keywords.includes(text))) return refuse('KEYWORDS_ALREADY_ADDED')
      const fault = additionFault(world, keywords)
      if (fault) return refuse(fault)
      const words = keywords.map((text) => newWord(text))
      site.words.push(...words)
      check(world, words, 10_000)
      return { data: {} }
    },
    removeKeyword({ keyword_id }, world) {
      const site = findWord(world, keyword_id)?.site
      if (!site) return refuse('_')
      // A new list is assigned and the old one is left as it was, so whoever still holds the old
      // one sees no change.
      site.words = site.words.filter(({ id }) => id !== keyword_id)
      return { data: { deleted: true } }
    },
    getAggregatedPositions: positionsOf,
    getDetailedPositions: positionsOf,
    listFullCompetitors({ filters, pagination: { page } }, world) {
      const { customer_host, ranked, text } = readFilters(world, filters)
      // A customer with no ranked words has no competitors either, whatever the filter says.
      const found = ranked.length ? competitors.filter(({ competitor }) => competitor.host.includes(text)) : []
      const { rows, pagination } = pageOf(found, page)
      // The share of the customer's words on which the competitor also appears, rounded up: 7
      // ranked words at an overlap of 30 percent make 2.1, shown as 3.
      const full = rows.map((competitor) => ({
        competitor,
        trackings_count: Math.ceil((ranked.length * competitor.overlap_percent) / 100),
      }))
      return { data: { competitors: full, pagination, customer_host, total_trackings: ranked.length } }
    },
    listCompetitorIntersections({ competitor_id, filters, pagination: { page } }, world) {
      const competitor = competitors.find((known) => known.competitor.competitor_id === competitor_id)?.competitor
      if (!competitor) return refuse('_')
      const { customer_host, ranked, text } = readFilters(world, filters)
      const { rows, pagination } = pageOf(
        ranked.filter(({ site, word }) => `${word.text} ${site.host}`.includes(text)),
        page,
      )
      const intersections = rows.map(({ site, word }) => {
        // The results are built around the customer's own position today, which is there because
        // readFilters lets only ranked words through.
        const results = searchResults(site, word, word.positions[0] ?? 0)
        function sideOf(host: string) {
          // A host that is not among the results is given position 1. Page numbers start at 0, so
          // the position equal to resultsPerPage still lies on page 0 and the next one on page 1.
          const { position = 1 } = results.find((entry) => entry.host === host) ?? {}
          return { position, url: `https://${host}/catalog`, page: Math.floor((position - 1) / resultsPerPage) }
        }
        return {
          keyword_id: word.id,
          keyword: word.text,
          date: `${day()} 06:30:00`,
          search_engine: site.engine,
          ...locationOf(site),
          user: sideOf(site.host),
          competitor: sideOf(competitor.host),
        }
      })
      return { data: { competitor, customer_host, intersections, pagination } }
    },
    getKeywordSearchSnapshot({ keyword_id, selected_date, pagination: { page } }, world) {
      const found = findWord(world, keyword_id)
      // The index in positions is the number of days back, so the date is matched by turning each
      // index into a day: 0 is today, 1 is yesterday.
      const own = found?.word.positions.find((_, daysAgo) => russianDay(-daysAgo) === selected_date)
      // A day outside the history gives undefined and a day without a position gives null; both
      // are answered with empty data, as is an unknown keyword.
      if (!found || typeof own !== 'number') return { data: {} }
      const { rows, pagination } = pageOf(searchResults(found.site, found.word, own), page, resultsPerPage)
      return { data: { entries: rows, pagination } }
    },
    trackDomainOnce({ domain_id }, world) {
      const words = findSite(world, domain_id)?.words
      if (!words?.length) return refuse('NO_ALLOWED_KEYWORDS')
      // A single word still being checked refuses the whole run. This stands before pay, so that a
      // repeated click does not use up free checks.
      if (words.some(({ isChecking }) => isChecking)) return refuse('SOME_KEYWORD_ALREADY_RUNNING')
      if (!pay(world, words.length)) return refuse('INSUFFICIENT_FUNDS')
      // A copy is passed, because addKeywords pushes into the site's own list and words added
      // later must not slip into this run.
      check(world, [...words], 10_000)
      return { data: { data: true } }
    },
    setDomainDailyChecksState({ domain_id, enabled }, world) {
      const site = findSite(world, domain_id)
      if (!site) return refuse('_')
      site.isDaily = enabled
      return { data: { daily_checks_state: { enabled } } }
    },
    getCountries: ({ search_engine }) => ({
      data: { countries: countries.filter(({ engine }) => engine === search_engine).map(({ country }) => country) },
    }),
    getRegions: ({ country_id }) => ({
      data: { regions: countries.find(({ country }) => country.country_id === country_id)?.regions },
    }),
    getCustomerSettings(_, world) {
      // Undefined means that the customer has never set it, which is answered with an empty list
      // and so differs from a stored false.
      const bool_value = rankings(world).showsHint
      return {
        data: { settings: bool_value === undefined ? [] : [{ type: 'SHOW_COMPETITORS_INFO_HINT', bool_value }] },
      }
    },
    setCustomerSetting({ setting }, world) {
      rankings(world).showsHint = setting.bool_value
      return {}
    },
  }),

  ...implement(PlanServiceHttpClient, {
    // Only sites with daily checks add to the daily rate: 10 words on such sites make 25 a day.
    // Free checks are not subtracted from it.
    getCustomerBillingSummary: (_, world) => ({
      keyword_check_rate: rate,
      daily_rate: wordsOf(rankings(world).sites.filter(({ isDaily }) => isDaily)).length * rate,
      max_position: maxPosition,
      remaining_free_checks: rankings(world).freeChecks,
    }),
  }),

  ...implementPath('GET', '/v1/rank-tracker/reports/{id}/positions.xlsx', ({ id }, world, call) => {
    // The address comes from getDomainXlsxReport, but the route stands alone: it asks neither for
    // data nor for the counter.
    const { words } = findSite(world, id) ?? call.fail(404)
    // Today comes first, in the same order as positions, so each column heading stands over its
    // own day. The heading has 7 days, and the rows below must follow the same order.
    const days = Array.from({ length: 7 }, (_, daysAgo) => russianDay(-daysAgo))
    call.setHeader('content-type', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
    return writeExcelFile([
      ['Ключевое слово', ...days],
      ...words.map(({ text, positions }) => [text, ...positions]),
    ]).toBuffer()
  }),
]
