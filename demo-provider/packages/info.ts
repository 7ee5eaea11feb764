/*
 * Makes up the load statistics of sites, databases and the server. The series are computed from
 * the plan's limits, the usage and the clock by fixed curves, so nothing is measured or stored.
 * `siteLoads` and `databaseLoads` give each record an average, and `detailsOf` spreads that
 * average over days and hours. The legacy service and the newer one answer from the same functions
 * and so show the same figures.
 */
import { LegacyInfoClient, type LoadSeries, type LoadStatRecord } from '@/service-definitions/info.legacy'
import { LoadServiceHttpClient } from '@/service-definitions/siteProtected.v1'
import { customer } from '../account/customer'
import { databases } from '../account/databases'
import { hosting } from '../account/hosting'
import { day, moscowTime } from '../server/dates'
import { implement, type Call } from '../server/implement'
import type { World } from '../server/world'

const hour = 3_600_000
const rounded = (value: number) => Math.round(value * 100) / 100

/** The last hours: busy by day, quiet at night, and the same shape for everybody at every look. */
function hours(count: number, peak: number): LoadSeries {
  // Cut to the full hour, so the points stay put during the hour and the last one is the current
  // hour.
  const now = Math.floor(Date.now() / hour) * hour
  return Array.from({ length: count }, (_, index) => {
    const date = moscowTime(now - (count - 1 - index) * hour)
    // Takes the hour, and further down the day of the month, by position, so it depends on
    // `moscowTime` writing `YYYY-MM-DD HH`.
    const hourOfDay = Number(date.slice(11, 13))
    // Zero at 5 o'clock and 1 at 17, as (17 - 5) / 24 is half of pi. The square keeps the hours
    // before 5 positive and joins midnight without a jump.
    const daylight = Math.sin(((hourOfDay - 5) / 24) * Math.PI) ** 2
    // Moves each value by up to 18 percent, differently from day to day.
    const ripple = 1 + 0.18 * Math.sin(hourOfDay * 2.3 + Number(date.slice(8, 10)))
    return [date, rounded(peak * (0.15 + 0.85 * daylight) * ripple)]
  })
}

/**
 * Index 0 is `day(-29)` and index 29 is `day(0)`, so the series ends today.
 */
const lastMonth = (value: (index: number) => number, time = ''): LoadSeries =>
  Array.from({ length: 30 }, (_, index) => [day(index - 29) + time, rounded(value(index))])

/** Nothing ran twenty days ago. */
const days = (average: number, time?: string) =>
  lastMonth(
    (index) => (index === 9 ? 0 : average * (1 + 0.35 * Math.sin(index * 0.9) + 0.1 * Math.cos(index * 2.7))),
    time,
  )

/**
 * The curve has a mean of 0.15 + 0.85 / 2 = 0.575 of its peak, so 24 hours add up to about 13.8
 * peaks. Dividing by 14 thus makes the hours of a day sum to roughly the daily average.
 */
const monthOfHours = (average: number) => hours(30 * 24, average / 14)
/**
 * A date outside the last 30 days gives an empty series, not an error.
 */
const oneDay = (average: number, date: string) => monthOfHours(average).filter(([time]) => time.startsWith(date))

/** Shares of the plan's limit: on both sides of where the colour changes, then ever less. */
const share = (index: number) => [1.21, 1.2, 0.76, 0.75][index] ?? 0.6 / index

/**
 * In the demo world, 8 sites are joined by 13 former ones to make 21 records; from 21 sites on
 * none are added.
 */
function siteLoads(world: World): LoadStatRecord[] {
  const { sites } = hosting(world)
  // The statistics remember sites that are gone; with them the list has a second page.
  const former = Array.from({ length: world.kind === 'demo' ? Math.max(0, 21 - sites.length) : 0 }, (_, index) => ({
    id: 900 + index,
    name: `promo-${index + 1}.example`,
  }))
  // The position in the list sets the load, not the id: with a limit of 100 the first site gets
  // 121 and the fifth 0.6 / 4 of it, which is 15.
  return [...sites, ...former].map(({ id, name }, index) => ({
    id,
    name,
    path: `${name}/public_html`,
    cp: rounded(customer(world).plan.cp * share(index)),
  }))
}
/**
 * Starting at share 2 keeps databases below their limit: the first gets 0.76 of it, the second
 * 0.75, the third 0.15.
 */
const databaseLoads = (world: World): LoadStatRecord[] =>
  databases(world).map(({ name }, index) => ({
    id: name,
    name,
    path: name,
    cp: rounded(customer(world).plan.mysqlCp * share(index + 2)),
  }))

function detailsOf(records: LoadStatRecord[], id: string, call: Call) {
  const { cp = 0 } = records.find((record) => String(record.id) === id) ?? call.fail(404)
  return { days: days(cp), hours: monthOfHours(cp) }
}

const sitesAverage = (world: World) => customer(world).plan.cp * 0.85
const mysqlAverage = (world: World) => customer(world).plan.mysqlCp * 0.4
/**
 * An account without sites has no load to show, hence the empty series.
 */
const lastDay = (world: World) => (hosting(world).sites.length ? hours(24, sitesAverage(world) / 14) : [])

function graph(world: World) {
  const { mysqlSize, quotaSize } = customer(world).usage
  // Grows to exactly today's size: index 29 gives 0.8 + 0.2 - 0 = 1, index 0 gives 0.8 - 0.01 =
  // 0.79. The remainder adds small steps of up to 3 percent.
  const growth = (size: number) => (index: number) => size * (0.8 + (0.2 * index) / 29 - 0.01 * ((29 - index) % 4))
  return {
    cp: { days: days(sitesAverage(world)) },
    mysql: { days: days(mysqlAverage(world), ' 00:00:00') },
    base: lastMonth(growth(mysqlSize * 1024), ' 12:00:00'),
    quote: { hours: lastMonth(growth(quotaSize), ' 12:00:00') },
    averload: hours(25, 9),
  }
}

export default [
  ...implement(LegacyInfoClient, {
    getSiteList: (_, world) => siteLoads(world),
    getMysqlDbList: (_, world) => databaseLoads(world),
    // Apart from the server's name, these facts are the same for every world.
    getServerInfo: (_, world) => ({
      server_name: customer(world).serverName,
      server_cpu_name: '64 × AMD EPYC 7543',
      server_memory: 257_600,
      server_apache_version: '2.4.62',
      server_mysql_version: '8.0.39',
      server_nginx_version: '1.26.2',
      server_perl_version: '5.34.0',
      server_python_version: '3.10.12',
      uptime: { total: 122.4 * 24 * 3600 },
      meminfo: { MemFree: 61_320_000 },
      loadavg: { la5: 6.5 },
    }),
    getGraph: (_, world) => ({ graph: graph(world) }),
    getSiteStats: ({ site_id }, world, call) => detailsOf(siteLoads(world), site_id, call),
    getMysqlDbStats: ({ mysql_db_name }, world, call) => detailsOf(databaseLoads(world), mysql_db_name, call),
    getCpDay: ({ date }, world) => oneDay(sitesAverage(world), date),
    getMysqlCpDay: ({ date }, world) => oneDay(mysqlAverage(world), date),
    getCpLast24: (_, world) => lastDay(world),
  }),
  ...implement(LoadServiceHttpClient, {
    getOverview: (_, world) => graph(world),
    getSites: (_, world) => ({ site: siteLoads(world) }),
    getSite: ({ site_id }, world, call) => detailsOf(siteLoads(world), site_id, call),
    getHourly: (_, world) => ({ hours: monthOfHours(sitesAverage(world)) }),
    getLastDay: (_, world) => ({ hours: lastDay(world) }),
  }),
]
