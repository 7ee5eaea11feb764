/*
 * Answers calls about the sites of an account and about a profiler that occupies a site of its
 * own. Each world keeps one record with the installation job and the running profilers, and the
 * stage, the gui facts and several refusals are read from that job. Enabling the profiler for the
 * first time adds its site and domain and starts the job, while a reinstallation only starts a new
 * job. The site calls work on the same hosting data, where a domain belongs to a site through its
 * siteId.
 */
import { ProfilerServiceHttpClient, SiteServiceHttpClient, type Profiler } from '@/service-definitions/site.v1'
import { customer, customerFacts, customerRecord } from '../account/customer'
import { moscowTime } from '../server/dates'
import { addSite, findDomain, findSite, hasSiteLeft, hosting, newDomain, removeSite, toSite } from '../account/hosting'
import { implement, refuse, type Call } from '../server/implement'
import { startJob, type Job } from '../server/jobs'
import { worldState, type World } from '../server/world'

/** The profiler brings a site of its own, whose installation takes a while. */
const profiler = worldState<{ installation?: Job; running: Profiler[] }>(() => ({ running: [] }))
const installationMs = 20_000
const siteName = 'profiler'
const neededSpace = 300

const guiAddress = (world: World) => `profiler.${customer(world).accountHost}`

// The facts appear as soon as an installation exists, so the link is already there while the job
// is still running.
customerFacts((world) => {
  if (!profiler(world).installation) return {}
  const fqdn = guiAddress(world)
  return { profilerGui: { link: `https://${fqdn}`, fqdn, documentRoot: `${siteName}/public_html` } }
})

/**
 * A plan without a quota counts as unlimited. The bound is inclusive: with a quota of 1000, a use
 * of 700 leaves 300 and passes, and 701 does not.
 */
const hasSpaceLeft = (world: World) => {
  const { plan, usage } = customerRecord(world)
  return (plan.quota ?? Infinity) - usage.quotaSize >= neededSpace
}

/**
 * The new job replaces the former one, so after a reinstallation getGuiStage goes back from
 * completed to installing.
 */
function installGui(world: World) {
  profiler(world).installation = startJob(world, installationMs)
  customer(world).userNotice.shouldShowTilvoGuiNotice = true
}

const known = (world: World, id: string, call: Call) => findSite(world, id) ?? call.fail(404)

export default [
  ...implement(ProfilerServiceHttpClient, {
    getGuiStage(_, world) {
      const { installation } = profiler(world)
      if (!installation) return { not_installed: { first_installation: true } }
      return installation.isRunning
        ? { installing: {} }
        : { completed: { login: world.login, password: 'profiler-4821' } }
    },
    reinstallGui(_, world) {
      const { installation } = profiler(world)
      if (!installation) return refuse('GUI_NOT_INSTALLED')
      if (installation.isRunning) return refuse('ORDER_PROCESSING')
      if (!hasSpaceLeft(world)) return refuse('OUT_OF_QUOTA')
      installGui(world)
      return { success: true }
    },
    getProfilerList: (_, world) => ({ profiler: profiler(world).running }),
    // All refusals come before the first write, so a refused call adds no site and starts no job.
    // Room for a site and for the files is tested only when nothing is installed yet; later calls
    // just add to the running list.
    enableProfiler({ domain_id }, world) {
      const own = profiler(world)
      const domain = findDomain(world, domain_id)
      if (customer(world).plan.group === 'free') return refuse('PLAN_NOT_SUPPORTED')
      if (!domain) return refuse('INVALID_DOMAIN')
      if (!domain.siteId) return refuse('DOMAIN_NOT_LINKED')
      if (!domain.phpVersion || domain.phpVersion === '4.4') return refuse('INVALID_PHP_VERSION')
      if (!own.installation) {
        if (!hasSiteLeft(world)) return refuse('OUT_OF_SITE')
        if (!hasSpaceLeft(world)) return refuse('OUT_OF_QUOTA')
        const site = addSite(world, siteName)
        // On refusal addSite returns a word such as 'taken' instead of a site. The domain is added
        // only for a new site, as it needs the site's id, but the installation starts either way.
        if (typeof site === 'object')
          hosting(world).domains.push(newDomain(guiAddress(world), { siteId: site.id, ssl: 'le_set' }))
        installGui(world)
      }
      const started = { domain_id, allowed_ip: customer(world).clientIp, created_at: moscowTime() }
      // Any earlier entry of the domain is dropped first, so a domain is listed at most once, and
      // enabling it again renews its time and address and moves it to the end.
      own.running = [...own.running.filter((other) => other.domain_id !== domain_id), started]
      return { profiler: started }
    },
    disableProfiler({ domain_id }, world) {
      const own = profiler(world)
      if (!own.running.some((other) => other.domain_id === domain_id)) return refuse('DOMAIN_NOT_LINKED')
      own.running = own.running.filter((other) => other.domain_id !== domain_id)
      return { success: true }
    },
  }),

  ...implement(SiteServiceHttpClient, {
    getList: (_, world) => ({ site: hosting(world).sites.map((site) => toSite(world, site)) }),
    getSite: ({ id }, world, call) => ({ site: toSite(world, known(world, id, call)) }),
    createSite({ name }, world) {
      const made = addSite(world, name)
      // The three words are handled one by one, which leaves only a real site for toSite.
      if (made === 'taken') return refuse('SITE_ALREADY_EXISTS')
      if (made === 'limit') return refuse('OUT_OF_SITE_LIMIT')
      if (made === 'name') return refuse('INVALID_NAME')
      return { site: toSite(world, made) }
    },
    deleteSite({ id }, world, call) {
      // An unknown id ends in a 404 within known, before removeSite is reached.
      removeSite(world, known(world, id, call))
      return {}
    },
    linkDomain: ({ id, domain_id }, world, call) => connect(world, id, domain_id, call, true),
    unlinkDomain: ({ id, domain_id }, world, call) => connect(world, id, domain_id, call, false),
    freezeSite: () => ({}),
    unfreezeSite: () => ({}),
  }),
]

/**
 * Serves both linking and unlinking. A domain holds a single siteId, so linking one that belongs
 * to another site moves it. The site is looked up first, so an unknown site gives a 404 even when
 * the domain is unknown too.
 */
function connect(world: World, id: string, domainId: string, call: Call, isLinked: boolean) {
  const site = known(world, id, call)
  const domain = findDomain(world, domainId)
  if (!domain) return refuse('DOMAIN_NOT_EXISTS')
  domain.siteId = isLinked ? site.id : undefined
  return { site: toSite(world, site) }
}
