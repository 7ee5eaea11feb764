/*
 * Keeps the analysed sites of a world with their runs, and works out the results of a page when
 * they are asked for. Nothing is stored for single checks: pagesOf lists the pages, shareDone
 * tells from the clock how far a run has come, and analysisOf turns both into checks, counts and a
 * score. The results follow from run, page and position by arithmetic, so the same question gets
 * the same answer. A run ends through endRun, either by its job or by a caller.
 */
import type {
  AnalysisStatus,
  Check,
  FactorStatus,
  PageAnalysisSummary,
  Schedule,
} from '@/service-definitions/siteAnalyzer.v2'
import { startJob, type Job } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'
import { factorGroups } from './analyzerFactors'

/** One check of a site. While it runs, how far it has come follows from the time. */
export interface Run {
  id: number
  status: AnalysisStatus
  startedAt: number
  /** Milliseconds that it needs for all pages. */
  length: number
  /**
   * Missing while the run goes on; shareDone and timesOf then use the present moment instead.
   */
  endedAt?: number
  job?: Job
  /** How often each of its reports has been asked for. */
  asked: { xlsx: number; aggregates: number }
}
export interface Site {
  id: number
  host: string
  pageCount: number
  schedule?: Schedule
  /** The oldest first. */
  runs: Run[]
}

const day = 86_400_000
const minute = 60_000
const iso = (time: number) => new Date(time).toISOString()

/**
 * A completed run took its full 4 minutes. One that failed or was cancelled stopped after 2, so
 * shareDone gives 0.5 and half of the root's checks have results.
 */
function pastRun(id: number, daysAgo: number, status: AnalysisStatus = 'COMPLETED'): Run {
  const startedAt = Date.now() - daysAgo * day
  const length = 4 * minute
  const endedAt = startedAt + (status === 'COMPLETED' ? length : length / 2)
  return { id, status, startedAt, length, endedAt, asked: { xlsx: 0, aggregates: 0 } }
}

/**
 * The job is cancelled first, as it would otherwise mark a run that was stopped early as COMPLETED
 * later on. Past runs have no job.
 */
export function endRun(run: Run, status: AnalysisStatus) {
  run.job?.cancel()
  Object.assign(run, { status, endedAt: Date.now() })
}

export function startRun(world: World, site: Site, length = minute) {
  // endedAt is cleared on purpose: pastRun fills in an end 4 minutes ahead, and shareDone would
  // take that for the real one.
  const run: Run = { ...pastRun(nextId(), 0), status: 'PROCESSING', length, endedAt: undefined }
  run.job = startJob(world, length, () => endRun(run, 'COMPLETED'))
  // Adding at the end keeps the runs in order, the oldest first.
  site.runs.push(run)
}

/**
 * Worlds of other kinds start without sites. In these two, one site gets a run of 30 seconds that
 * starts as the list is made, so progress can be watched.
 */
export const analyzedSites = worldState((world): Site[] => {
  if (world.kind !== 'demo' && world.kind !== 'trouble') return []
  const running: Site = { id: 13, host: 'studio.example', pageCount: 12, runs: [pastRun(310, 9)] }
  startRun(world, running, 30_000)
  const blogRuns = [pastRun(302, 30), pastRun(303, 21, 'ERROR'), pastRun(304, 14, 'CANCELLED'), pastRun(305, 2)]
  return [
    { id: 12, host: 'blog.example', pageCount: 34, schedule: { interval: 'WEEK' }, runs: blogRuns },
    running,
    { id: 14, host: 'shop.example', pageCount: 26, runs: [pastRun(320, 1)] },
    { id: 15, host: 'promo.example', pageCount: 8, runs: [pastRun(330, 3, 'CANCELLED')] },
    { id: 16, host: 'old.example', pageCount: 5, runs: [pastRun(340, 5, 'ERROR')] },
    { id: 17, host: 'new.example', pageCount: 0, runs: [] },
    ...Array.from({ length: 8 }, (_, index) => ({
      id: 20 + index,
      host: `archive-${index + 1}.example`,
      pageCount: 3,
      runs: [pastRun(350 + index, 40 + index)],
    })),
  ]
})

/** A page's id tells its site and its number there: the root of site 12 is 48. */
const pageId = (site: Site, index: number) => index * 1_000_000 + site.id * 4
/**
 * The first five pages have these paths; from index 5 on they are numbered, as in
 * '/catalog/item-5'. The root's path is empty.
 */
const paths = ['', '/about', '/contacts', '/delivery', '/catalog']

/**
 * The list is built anew on each call, but the ids are computed and so stay the same: the page
 * with index 2 of site 12 is 2000048.
 */
export const pagesOf = (site: Site) =>
  Array.from({ length: site.pageCount }, (_, index) => ({
    site,
    index,
    page: {
      page_id: String(pageId(site, index)),
      url: { host: site.host, path: paths[index] ?? `/catalog/item-${index}` },
    },
  }))
type SitePage = ReturnType<typeof pagesOf>[number]

/**
 * A run of 60 seconds is at 0.25 after 15. The cap of 0.99 keeps a run from looking complete
 * before its status says so, even if its job is late.
 */
export const shareDone = ({ status, startedAt, endedAt = Date.now(), length }: Run) =>
  status === 'COMPLETED' ? 1 : Math.min(0.99, (endedAt - startedAt) / length)

/**
 * One sample is itself markup, so whatever shows these has to treat them as text.
 */
const samples = ['здесь', 'подробнее', '<script>alert(1)</script>', 'тут', 'читать далее', 'клик', 'ссылка']
/**
 * Keyed by factor_id and used for the root alone. The entries differ in shape: some have a reason
 * with variables, one a reason that is not known, and some just a status.
 */
const findings: Record<string, Check> = {
  LINKS_TEXTS: {
    status: 'FAILED',
    reason: 'LINKS_TEXTS_GENERIC_ANCHOR_TEXT_RATIO_TOO_HIGH',
    variables: [{ threshold: 30 }, { samples: { values: samples } }],
  },
  MOBILE_FRIENDLY_FONTS: {
    status: 'WARNING',
    reason: 'MOBILE_FRIENDLY_FONTS_SOURCE_UNAVAILABLE',
    variables: [{ status_code: 503 }],
  },
  STRUCTURED_DATA: { status: 'WARNING', reason: 'UNKNOWN_REASON', variables: [{ json: '{"@type":"Organisation"}' }] },
  ROBOTS_TXT: { status: 'FAILED' },
  SITEMAP: { status: 'WARNING' },
  SECURITY_TXT: { status: 'WARNING' },
}

/**
 * One flat list, so that a factor has a single position across all groups; resultOf and analysisOf
 * count by it.
 */
const factors = factorGroups.flatMap((group) => group.factors)

/** The root has the telling findings, every fourth page has none. */
function resultOf(run: Run, page: number, position: number): Check {
  const found = page === 0 && findings[factors[position]!.factor_id]
  // For run 310, page 1 and position 1 the sum is 7 + 5 + 310 = 322, which leaves 0 when divided
  // by 23. As page 1 is odd, that is a WARNING and not a FAILED. The fixed 9 makes all checks of a
  // fourth page pass.
  const lot = page % 4 === 3 ? 9 : (position * 7 + page * 5 + run.id) % 23
  return found || { status: lot === 0 && page % 2 === 0 ? 'FAILED' : lot < 3 ? 'WARNING' : 'PASSED' }
}

export const countOf = (checks: Check[], wanted: FactorStatus) =>
  checks.filter(({ status }) => status === wanted).length
/**
 * Three failures and four warnings give 100 - 15 - 8 = 77, and the score can't fall below 0.
 * Unfinished checks cost nothing, so a run that has just begun scores high.
 */
export const scoreOf = (checks: Check[]) =>
  Math.max(0, 100 - countOf(checks, 'FAILED') * 5 - countOf(checks, 'WARNING') * 2)

/** The pages are checked side by side, and end one after the other, the root last. */
export function analysisOf({ site, index }: SitePage, run: Run) {
  // With 12 pages and half of the run done, the root is at 0.5, index 6 at 0.5 * 12 / 6 = 1 and so
  // finished, and index 11 at 6. Values above 1 just mean that the page ended earlier.
  const share = (shareDone(run) * site.pageCount) / (site.pageCount - index)
  const unfinished: FactorStatus = run.status === 'PROCESSING' ? 'IN_PROGRESS' : 'ABORTED'
  const groups = factorGroups.map(({ name, factors: own }) => ({
    name,
    checks: own.map((factor): Check => {
      // The search compares objects, which works because the flat list holds the very factors of
      // the groups. If there were 40 factors and the share were 0.5, positions 0 to 19 would have
      // results and the rest would be unfinished.
      const position = factors.indexOf(factor)
      return {
        ...factor,
        ...(position + 1 <= share * factors.length ? resultOf(run, index, position) : { status: unfinished }),
      }
    }),
  }))
  const checks = groups.flatMap((group) => group.checks)
  // A page whose share has reached 1 is COMPLETED even while the run goes on or after it was
  // cancelled; the other pages take the status of the run.
  const summary = {
    ...timesOf(run),
    page_analysis_id: String(run.id),
    status: share >= 1 ? 'COMPLETED' : run.status,
    score: scoreOf(checks),
    factor_counters: (['PASSED', 'FAILED', 'WARNING', unfinished] as const).map((status) => ({
      status,
      count: countOf(checks, status),
    })),
  } satisfies PageAnalysisSummary
  return { summary, groups, checks }
}

/**
 * For a run that goes on, updated_at is the moment of the call, so it moves forward with each
 * request.
 */
export const timesOf = (run: Run) => ({ started_at: iso(run.startedAt), updated_at: iso(run.endedAt ?? Date.now()) })
