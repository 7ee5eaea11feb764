/*
 * Keeps the log settings of hosted domains and a list of FTP log files, both per world and in
 * memory. Web log handlers go through find, which resolves the domain, its site and a mutable
 * switches record that the setters change in place. FTP logs are generated as text when requested,
 * wait in the list until a job marks them ready, and are then fetched through the download route.
 * The exported array joins both services with that route.
 */
import { FtpLogServiceHttpClient, WebLogServiceHttpClient, type Awstats } from '@/service-definitions/logs.v1'
import { findSite, hosting, type HostedDomain } from '../account/hosting'
import { day, dayMs, moscowTime } from '../server/dates'
import { implement, implementPath, refuse, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'

type LoggedDomain = Pick<HostedDomain, 'id' | 'fqdn' | 'siteId'>
interface Switches {
  access_log?: boolean
  php_error_log?: boolean
  awstats?: Awstats
}

/**
 * The wildcard exists only when the shop domain does, and has an id of its own, so its switches
 * are separate from those of the shop.
 */
const webLogs = worldState((world) => {
  const shop = hosting(world).domains.find(({ fqdn }) => fqdn === `shop-${world.login}.example`)
  const awstats = { enabled: true, login: 'stats', password: 'Vis1ts&Hits' }
  return {
    wildcard: shop && { id: nextId(), fqdn: `*.${shop.fqdn}`, siteId: shop.siteId },
    switches: new Map<number, Switches>(shop ? [[shop.id, { access_log: true, php_error_log: true, awstats }]] : []),
  }
})

function domainsOf(world: World): LoggedDomain[] {
  const { wildcard } = webLogs(world)
  return [...hosting(world).domains, ...(wildcard ? [wildcard] : [])]
}

/**
 * Creates an empty switches record on first use and hands out the stored object itself, so a
 * handler's assignment is kept for later requests. An unknown id ends in a 404.
 */
function find(world: World, id: string, call: Call) {
  const domain = domainsOf(world).find((known) => String(known.id) === id) ?? call.fail(404)
  const { switches } = webLogs(world)
  if (!switches.has(domain.id)) switches.set(domain.id, {})
  return { domain, site: findSite(world, domain.siteId), switches: switches.get(domain.id)! }
}

function toEntry(world: World, { id, fqdn, siteId }: LoggedDomain) {
  const site = findSite(world, siteId)
  return { id: String(id), fqdn, linked: Boolean(site), site_path: site && `${site.name}/public_html` }
}

const webLogRoutes = implement(WebLogServiceHttpClient, {
  getDomains(_, world) {
    const all = domainsOf(world)
    const names = new Set(all.map(({ fqdn }) => fqdn))
    // Cuts the first label, so blog.shop.example gives shop.example. A domain whose parent is also
    // listed is left off the top level and appears under that parent.
    const parentOf = ({ fqdn }: LoggedDomain) => fqdn.slice(fqdn.indexOf('.') + 1)
    const domain = all
      .filter((known) => !names.has(parentOf(known)))
      .map((parent) => ({
        ...toEntry(world, parent),
        subdomain: all.filter(({ fqdn }) => fqdn.endsWith(`.${parent.fqdn}`)).map((sub) => toEntry(world, sub)),
      }))
    return { domain }
  },
  getDomainSettings({ domain_id }, world, call) {
    const { domain, site, switches } = find(world, domain_id, call)
    return { id: domain_id, fqdn: domain.fqdn, site_name: site?.name, ...switches }
  },
  setAccessLogStatus({ domain_id, enabled }, world, call) {
    const { site, switches } = find(world, domain_id, call)
    if (!site) return refuse('SITE_REQUIRED')
    switches.access_log = enabled
    // Statistics are dropped together with the access log; turning the log on again does not bring
    // them back.
    if (!enabled) switches.awstats = undefined
    return { success: { enabled } }
  },
  setPhpErrorLogStatus({ domain_id, enabled }, world, call) {
    const { site, switches } = find(world, domain_id, call)
    if (!site) return refuse('SITE_REQUIRED')
    switches.php_error_log = enabled
    return { success: { enabled } }
  },
  createAwstats({ domain_id, login, password }, world, call) {
    const { site, switches } = find(world, domain_id, call)
    if (!site) return refuse('SITE_REQUIRED')
    // The login must be one or more word characters, and the password 6 to 64 characters without
    // whitespace. Success replaces the whole stored record.
    if (!/^\w+$/.test(login)) return refuse('INVALID_LOGIN')
    if (!/^\S{6,64}$/.test(password)) return refuse('INVALID_PASSWORD')
    switches.awstats = { enabled: true, login, password }
    return { awstats: switches.awstats }
  },
  updateAwstats({ domain_id }, world, call) {
    const { site, switches } = find(world, domain_id, call)
    return site ? { awstats: switches.awstats } : refuse('SITE_REQUIRED')
  },
  deleteAwstats({ domain_id }, world, call) {
    // Leaves an explicit disabled record, whereas switching off the access log leaves none.
    find(world, domain_id, call).switches.awstats = { enabled: false }
    return {}
  },
})

/**
 * Builds the whole file at once, one upload line per index, each stamped with the first day of the
 * range. An empty ip falls back to a fixed sample.
 */
function ftpLog(login: string, from: string, to: string, { ip = '', time = Date.now(), lines = 40 } = {}) {
  const basename = `${login}_${from}_${to}.log`
  const line = (index: number) => `${from} 12:00:00 ${ip || '203.0.113.7'} ${login} STOR /images/${index + 1}.jpg 226\n`
  const content = Array.from({ length: lines }, (_, index) => line(index)).join('')
  return { id: nextId(), date: moscowTime(time), basename, path: `/ftp_logs/${basename}`, content, ready: true }
}

/**
 * Seeds up to two finished logs from the first FTP accounts: 900 lines dated a day ago, then 200
 * lines dated two days ago.
 */
const ftpLogs = worldState((world) => ({
  files: hosting(world)
    .ftp.slice(0, 2)
    .map(({ login }, index) =>
      ftpLog(login, day(-9 - index), day(-2), {
        time: Date.now() - (index + 1) * dayMs,
        lines: 900 - index * 700,
      }),
    ),
}))

const ftpLogRoutes = implement(FtpLogServiceHttpClient, {
  getAccounts: (_, world) => ({ ftp_account: hosting(world).ftp.map(({ login, path }) => ({ login, path })) }),
  // Strips the content from the listing and reports its length instead, or 0 while the file is not
  // ready.
  getLogs: (_, world) => ({
    ftp_log: ftpLogs(world).files.map(({ content, ...file }) => ({ ...file, size: file.ready ? content.length : 0 })),
  }),
  createLog({ login, ip, date_from, date_to }, world) {
    if (!hosting(world).ftp.some((account) => account.login === login)) return refuse('INVALID_LOGIN')
    // The outer group is optional, so an empty ip passes and means no filter was given.
    if (!/^((\d{1,3}\.){3}\d{1,3})?$/.test(ip)) return refuse('INVALID_IP')
    if (![date_from, date_to].every((date) => /^\d{4}-\d\d-\d\d$/.test(date))) return refuse('INVALID_DATE')
    // Plain string comparison orders the dates correctly because the pattern above has fixed them
    // as year-month-day with padded digits.
    if (date_from > date_to) return refuse('INVALID_DATE_RANGE')
    const file = { ...ftpLog(login, date_from, date_to, { ip }), ready: false }
    ftpLogs(world).files.unshift(file)
    // The job holds the same object that was put in the list, so setting ready there shows up in
    // getLogs and opens the download. If the log was deleted meanwhile, only the detached object
    // changes.
    startJob(world, 12_000, () => (file.ready = true))
    return { success: {} }
  },
  deleteLog({ log_id }, world, call) {
    const own = ftpLogs(world)
    const file = own.files.find(({ id }) => String(id) === log_id) ?? call.fail(404)
    own.files = own.files.filter((other) => other !== file)
    return {}
  },
})

export default [
  ...webLogRoutes,
  ...ftpLogRoutes,
  ...implementPath('GET', '/log/download/{id}', ({ id }, world, call) => {
    // A log that is still being prepared answers 404, just like an unknown id.
    const file = ftpLogs(world).files.find((known) => String(known.id) === id && known.ready) ?? call.fail(404)
    call.setHeader('content-type', 'text/plain')
    call.setHeader('content-disposition', `attachment; filename="${file.basename}"`)
    return file.content
  }),
]
