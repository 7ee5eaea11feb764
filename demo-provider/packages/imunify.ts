/** The scanner that the customer starts, and its reports. */
import { ImunifyServiceHttpClient, type Scan, type ScanMode } from '@/service-definitions/microserviceProtected.v1'
import { hosting } from '../account/hosting'
import { statisticPoints } from '../account/statisticPoints'
import { dayMs, moscowTime } from '../server/dates'
import { implement, implementPath } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'

/**
 * The name of the site alone decides the verdict: `forum.example` is infected, `my-forum.example`
 * is not. A scan without a site, or of one that is gone, finds nothing.
 */
const isInfected = (world: World, siteId?: number) =>
  /^(blog-|forum)/.test(hosting(world).sites.find(({ id }) => id === siteId)?.name ?? '')

/**
 * Returns the scan at once, still in progress. The job later completes this same object, so
 * callers must keep it and not a copy, or the scan would never end for them.
 */
function runScan(world: World, site_id: number | undefined, mode: ScanMode) {
  const scan: Scan = { id: nextId(), site_id, mode, status: 'IN_PROGRESS' }
  startJob(world, 8_000, () =>
    Object.assign(scan, { status: 'COMPLETED', end_date: moscowTime(), has_virus: isInfected(world, site_id) }),
  )
  return scan
}

/** The oldest first. */
const scans = worldState((world): Scan[] => {
  // Sites are picked by their position in the account; the first and the fifth are passed over.
  const [, shop, blog, franchise, , docs] = hosting(world).sites
  // Other worlds, and a demo world that lacks one of these sites, start with no reports.
  if (world.kind !== 'demo' || !shop || !blog || !franchise || !docs) return []
  // `facts` are spread last and so win over the defaults, as with the status ERROR. The mode
  // follows from the age: 27 days give EXPERT, 26 give EXPRESS.
  const past = (site_id: number, daysAgo: number, facts?: Scan): Scan => ({
    ...{ id: nextId(), site_id, status: 'COMPLETED', mode: daysAgo % 3 ? 'EXPRESS' : 'EXPERT' },
    ...{ end_date: moscowTime(Date.now() - daysAgo * dayMs), ...facts },
  })
  // Within each site the order is by age, which `lastScan` needs. The shop has a scan for each day
  // from 27 days ago to yesterday, and the one at index 20, seven days ago, found a virus.
  return [
    ...Array.from({ length: 27 }, (_, index) => past(shop.id, 27 - index, { has_virus: index === 20 })),
    past(blog.id, 9),
    past(blog.id, 2, { has_virus: true }),
    past(docs.id, 4, { status: 'ERROR' }),
    runScan(world, franchise.id, 'PARANOIAC'),
  ]
})
/**
 * Relies on new scans being added at the end of the list; undefined if the site has none.
 */
const lastScan = (world: World, siteId?: number) => scans(world).findLast(({ site_id }) => site_id === siteId)

/** A report may quote harmful code. This one's script tries to read the panel's cookie, and says whether it could. */
const report = ({ id, has_virus }: Scan) => `<!doctype html><html lang="ru"><title>Отчёт ${id}</title>
<body style="font: 14px sans-serif"><main><h1>Отчёт № ${id}</h1><p>Проверено файлов: 4 812</p>
${has_virus ? '<p>public_html/uploads/cache.php</p><pre>&lt;?php /* образец вредоносного кода */</pre>' : '<p>Вредоносный код не найден.</p>'}
<p id="session"></p></main><script>
try { session.textContent = 'Cookie: ' + document.cookie } catch { session.textContent = 'Сессия панели отчёту недоступна' }
</script>`

export default [
  ...implement(ImunifyServiceHttpClient, {
    getSites: (_, world) => ({
      site: hosting(world).sites.map(({ id, name }) => ({ id, name, last_scan: lastScan(world, id) })),
    }),
    getCpuStatistic: () => statisticPoints(30, 86_400, 3),
    getSiteReports: ({ site_id }, world) => ({ scan: scans(world).filter((scan) => String(scan.site_id) === site_id) }),
    startScan({ site }, world) {
      if (!site.length) return { error: { code: 'EMPTY_SITE_LIST' } }
      // Sites whose last scan is still running are left out quietly. The request fails only when
      // no other site remains.
      const idle = site.filter(({ site_id }) => lastScan(world, site_id)?.status !== 'IN_PROGRESS')
      if (!idle.length) return { error: { code: 'ALREADY_IN_PROGRESS' } }
      const started = idle.map(({ site_id, mode }) => runScan(world, site_id, mode))
      scans(world).push(...started)
      return { success: { scan: started.map(({ id }) => ({ scan_id: id })) } }
    },
    // `scan_id` may be a single id or a list, and `flat` makes a list of both. Unknown ids are
    // simply missing from the answer.
    getScans: ({ scan_id }, world) => ({
      scan: scans(world).filter(({ id }) => [scan_id].flat().includes(String(id))),
    }),
  }),
  ...implementPath('GET', '/aibolit-report/{id}', ({ id }, world, call) =>
    report(scans(world).find((scan) => String(scan.id) === id) ?? call.fail(404)),
  ),
]
