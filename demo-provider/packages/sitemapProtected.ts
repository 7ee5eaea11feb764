/*
 * Plays through sitemap orders without crawling anything. An order becomes a run at the head of
 * its site's list, and a timed job later gives it its final status and sends an event. Progress is
 * not stored in between: toOrder works it out from the run's age whenever an order is read.
 * Orders, schedules, billing and downloads all read the same per-world account, where a run
 * without endedAt is one still going.
 */
import {
  OrderServiceHttpClient,
  PlanServiceHttpClient,
  ScheduleServiceHttpClient,
  type Order,
  type OrderStatus,
  type PublishedSitemap,
  type ScheduleInterval,
} from '@/service-definitions/sitemapProtected.v1'
import { canAfford } from '../cloud/account'
import { implement, implementPath, refuse } from '../server/implement'
import { startJob, type Job } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId, worldState, type World } from '../server/world'

/**
 * Holds a domain's whole history. The site is reused for later orders of the same domain, so its
 * id stays valid.
 */
interface Site {
  id: string
  domain: string
  interval: ScheduleInterval
  /** The newest first. */
  runs: Run[]
}
/**
 * Points back to its site, which lists its runs, so the two form a cycle that JSON cannot hold;
 * handlers send runs out through toOrder.
 */
interface Run {
  id: string
  site: Site
  /**
   * Stays PENDING in the store until the run ends; the stages in between exist only in what
   * toOrder returns.
   */
  status: OrderStatus
  createdAt: number
  /**
   * Its absence marks a running order: faultOf, cancelOrder and toOrder all go by this and not by
   * the status.
   */
  endedAt?: number
  /** In seconds. */
  pause: number
  /**
   * Set for runs made by start only; the ready-made history has none.
   */
  job?: Job
}

/**
 * The price checked when no free generation is left, and the one shown in the billing summary.
 */
const rate = 80
const pageLimit = 50_000
/**
 * How long a run lasts, in milliseconds.
 */
const duration = 30_000
const hour = 3_600_000

/** A site named "down.…" never answers; "huge.…" has more pages than a sitemap may hold. */
const pagesOf = ({ domain }: Site) => (domain.startsWith('huge.') ? pageLimit : 1_200)
/**
 * Chooses the event name. A 'limited' run still ends with the status COMPLETED; only 'failed'
 * turns into ERROR.
 */
const endOf = ({ domain }: Site) =>
  domain.startsWith('down.') ? 'failed' : domain.startsWith('huge.') ? 'limited' : 'completed'

/**
 * The age backdates a run and shortens its job by as much: an age of 26,000 leaves 4,000 ms until
 * it ends.
 */
function start(world: World, site: Site, age = 0) {
  const run: Run = { id: String(nextId()), site, status: 'PENDING', createdAt: Date.now() - age, pause: 0 }
  run.job = startJob(world, duration - age, () => {
    Object.assign(run, { status: endOf(site) === 'failed' ? 'ERROR' : 'COMPLETED', endedAt: Date.now() })
    sendEvent(world, `sitemap.order.${endOf(site)}`, { order_id: run.id })
  })
  // Putting the new run in front keeps the newest-first order that the three last orders of
  // getDomainHistory rely on.
  site.runs.unshift(run)
  return run
}

/**
 * Builds a site with a finished history. Statuses are given newest first and lie a week apart:
 * with hoursAgo 5 the runs are 5, 173 and 341 hours old. An empty list gives a site without runs,
 * as createOrder needs for a new domain.
 */
function siteWith(
  domain: string,
  hoursAgo: number,
  statuses: OrderStatus[],
  interval: ScheduleInterval = 'NOT_SPECIFIED',
) {
  const site: Site = { id: String(nextId()), domain, interval, runs: [] }
  site.runs = statuses.map((status, index) => {
    const createdAt = Date.now() - (hoursAgo + index * 7 * 24) * hour
    return { id: String(nextId()), site, status, createdAt, endedAt: createdAt + 750_000, pause: 150 }
  })
  return site
}

/** The agency has 31 sites, and an order in each running status. */
const account = worldState((world) => {
  const sites: Site[] = []
  if (world.kind === 'demo' || world.kind === 'agency')
    sites.push(
      siteWith('coffee-roasters.ru', 5, ['COMPLETED', 'COMPLETED', 'ERROR', 'COMPLETED', 'CANCELED'], 'WEEKLY'),
      siteWith('down.example.ru', 30, ['ERROR']),
      siteWith('old-blog.ru', 200, ['CANCELED', 'COMPLETED']),
    )
  if (world.kind === 'agency') {
    const clients = Array.from({ length: 28 }, (_, index) =>
      siteWith(`client-${index + 1}.ru`, 300 + index, ['COMPLETED']),
    )
    // The ages below are picked by toOrder's formula: 0 gives PENDING, 10,000 gives 7,000 / 22,000
    // or about 0.32 and so PROCESSING, and 26,000 is past the cap and gives GENERATING.
    sites.push(...clients)
    ;[0, 10_000, 26_000].forEach((age, index) => start(world, clients[index]!, age))
  }
  return { sites, freeGenerations: world.kind === 'demo' ? 1 : 0 }
})

const findSite = (world: World, id: string) => account(world).sites.find((site) => site.id === id)
/**
 * Searches the runs of all sites in this world. The comparison is strict, so an id must arrive as
 * a string.
 */
const findRun = (world: World, id: unknown) =>
  account(world)
    .sites.flatMap(({ runs }) => runs)
    .find((run) => run.id === id)

function toOrder({ id, site, status, createdAt, endedAt, pause }: Run): Order {
  // Frozen once the run has ended, so updated_at below is the end time then and the present moment
  // before.
  const age = (endedAt ?? Date.now()) - createdAt
  // Nothing is done for the first 3 seconds, then the share grows to 1 at 25 seconds. A run that
  // ended without completing stops at 0.4 at most: cancelled after 14 seconds it would be at 0.5,
  // so it shows 0.4, or 480 of 1,200 pages.
  const share = status === 'COMPLETED' ? 1 : Math.min(endedAt ? 0.4 : 1, Math.max(0, (age - 3_000) / 22_000))
  // Used for running orders only. The last 5 of the 30 seconds, with all pages done, are shown as
  // GENERATING.
  const stage = share === 0 ? 'PENDING' : share < 1 ? 'PROCESSING' : 'GENERATING'
  return {
    id,
    domain: site.domain,
    domain_id: site.id,
    status: endedAt ? status : stage,
    created_at: new Date(createdAt).toISOString(),
    updated_at: new Date(createdAt + age).toISOString(),
    seconds_in_pause: String(pause),
    progress: { pages_done: String(Math.round(pagesOf(site) * share)), pages_total: String(pagesOf(site)) },
    ...(status === 'COMPLETED' && {
      success_result: { txt_link: `/${id}/sitemap.txt`, xml_link: `/${id}/sitemap.xml` },
    }),
    ...(status === 'ERROR' && refuse('TOO_MANY_TIMEOUTS')),
  }
}

const scheduleOf = ({ interval }: Site) => (interval === 'NOT_SPECIFIED' ? undefined : { interval })

/**
 * A sitemap counts as published only when the site has both a schedule and at least one completed
 * run; clearing the schedule therefore takes it away.
 */
function publishedOf(site: Site): PublishedSitemap | undefined {
  if (!scheduleOf(site) || !site.runs.some(({ status }) => status === 'COMPLETED')) return undefined
  const file = (filename: string) => ({ filename, url: `https://sitemaps.zorun.example/${site.id}/${filename}` })
  return {
    files: [
      { type: 'XML_PART', ...file('sitemap-1.xml') },
      { type: 'XML_INDEX', ...file('sitemap.xml') },
    ],
  }
}

function faultOf(world: World, domain: string) {
  // Needs at least one dot and a last part of two or more characters; \p{L} with the u flag lets
  // Cyrillic names through.
  if (!/^([\p{L}\d-]+\.)+[\p{L}\d-]{2,}$/u.test(domain) || domain === 'invalid.example') return 'INVALID_DOMAIN'
  const runs = account(world).sites.find((site) => site.domain === domain)?.runs
  // One running order per domain. A domain not seen before has no runs and so no fault.
  return runs?.some(({ endedAt }) => !endedAt) ? 'ALREADY_PROCESSING' : undefined
}

export default [
  ...implement(OrderServiceHttpClient, {
    createOrder({ domain, schedule_interval }, world) {
      // The fault check comes before the money, so a rejected domain does not use up a free
      // generation.
      const fault = domain ? faultOf(world, domain) : 'EMPTY_DOMAIN'
      if (fault) return refuse(fault)
      const own = account(world)
      // Free generations go first; the balance is looked at only when none is left.
      if (own.freeGenerations) own.freeGenerations--
      else if (!canAfford(world, rate)) return refuse('INSUFFICIENT_FUNDS')
      const site = own.sites.find((known) => known.domain === domain) ?? siteWith(domain, 0, [])
      if (!own.sites.includes(site)) own.sites.push(site)
      // Each order replaces the schedule of the site, including one set earlier through
      // manageSchedule.
      site.interval = schedule_interval
      return { order: toOrder(start(world, site)) }
    },
    validateOrder({ domain }, world) {
      const fault = faultOf(world, domain)
      return fault ? refuse(fault) : {}
    },
    getAdditionalOrderSettings: () => ({ settings: { with_query_params: false } }),
    cancelOrder({ order_id }, world) {
      const run = findRun(world, order_id)
      if (!run) return refuse('ORDER_NOT_FOUND')
      if (run.endedAt) return refuse('INVALID_STATUS')
      // The job is cancelled before the new status is written, because its callback would
      // otherwise set the run to COMPLETED or ERROR.
      run.job?.cancel()
      return { order: toOrder(Object.assign(run, { status: 'CANCELED', endedAt: Date.now() })) }
    },
    getOrder({ order_id }, world) {
      const run = findRun(world, order_id)
      return run ? { data: { order: toOrder(run), published_sitemap: publishedOf(run.site) } } : refuse('NOT_FOUND')
    },
    getOrderHistory({ domain_id }, world) {
      const site = findSite(world, domain_id)
      return site ? { history: { orders: site.runs.map(toOrder) } } : refuse('NOT_FOUND')
    },
    getDomainHistory: (_, world) => ({
      history: {
        domains: account(world).sites.map((site) => ({
          domain_id: site.id,
          domain: site.domain,
          schedule: scheduleOf(site),
          last_orders: site.runs.slice(0, 3).map(toOrder),
          published_sitemap: publishedOf(site),
        })),
      },
    }),
  }),

  ...implement(PlanServiceHttpClient, {
    getCustomerBillingSummary: (_, world) => ({
      rate,
      remaining_free_generations: account(world).freeGenerations,
      max_pages_per_domain: pageLimit,
      max_pages_per_second_speed: 60,
    }),
  }),

  ...implement(ScheduleServiceHttpClient, {
    manageSchedule({ domain_id, interval }, world) {
      const site = findSite(world, domain_id)
      // Object.assign returns the site itself, so scheduleOf already reads the new interval.
      // NOT_SPECIFIED comes back as an undefined schedule.
      return site ? { data: { schedule: scheduleOf(Object.assign(site, { interval })) } } : refuse('NOT_FOUND')
    },
  }),

  ...implementPath('GET', '/sitemap-download/{id}/{file}', ({ id, file }, world, call) => {
    const run = findRun(world, id)
    // One test covers both an unknown id and a run that has not completed, since run?.status is
    // undefined for the first.
    if (run?.status !== 'COMPLETED') return call.fail(404)
    const pages = Array.from(
      { length: pagesOf(run.site) },
      (_, index) => `https://${run.site.domain}/page-${index + 1}`,
    )
    // Any file name other than sitemap.xml is answered with the plain list, one address per line.
    const isXml = file === 'sitemap.xml'
    call.setHeader('content-type', isXml ? 'application/xml' : 'text/plain; charset=utf-8')
    call.setHeader('content-disposition', `attachment; filename="sitemap.${isXml ? 'xml' : 'txt'}"`)
    if (!isXml) return pages.join('\n')
    const entries = pages.map((page) => `<url><loc>${page}</loc></url>\n`).join('')
    return `<?xml version="1.0" encoding="UTF-8"?>\n<urlset xmlns="http://www.sitemaps.org/schemas/sitemap/0.9">\n${entries}</urlset>\n`
  }),
]
