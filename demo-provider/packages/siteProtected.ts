/*
 * Answers the calls about domains, sites, SSH and blocked PHP sessions from state kept per world.
 * A handler looks its record up by id, runs its refusals, and only then writes into that record,
 * so a refused call leaves the flags and links as they were. Failure has two forms: call.fail for
 * a lookup the handler cannot go on without, and refuse with a code for an answer the caller is
 * expected to handle. Handlers that change PHP settings or domain links also call announce once
 * the write is done. The lists built for the services are joined into one exported array.
 */
import {
  DomainServiceHttpClient,
  PhpServiceHttpClient,
  PhpSessionServiceHttpClient,
  SiteServiceHttpClient,
  TerminalServiceHttpClient,
} from '@/service-definitions/siteProtected.v1'
import { customer, customerFacts } from '../account/customer'
import { moscowTime } from '../server/dates'
import {
  addSite,
  announce,
  findDomain,
  findSite,
  hosting,
  removeSite,
  toSite,
  type HostedDomain,
} from '../account/hosting'
import { implement, refuse, type Call } from '../server/implement'
import { phpDirectives } from '../account/phpDirectives'
import { addons, ensureRedis } from '../account/addons'
import { worldState, type World } from '../server/world'

/** Requests that waited because another one of the same visitor held the PHP session. */
const blockedSessions = worldState((world: World) =>
  world.kind === 'demo'
    ? [
        { domain: `shop-${world.login}.example`, uri: '/cart', file: 'public_html/cart.php', line: 18, seconds: 33 },
        {
          domain: `shop-${world.login}.example`,
          uri: '/checkout',
          file: 'public_html/lib/user.php',
          line: 240,
          seconds: 61,
        },
        { domain: `blog-${world.login}.example`, uri: '/', file: 'public_html/index.php', line: 7, seconds: 12 },
      ]
    : [],
)
// The warning is worked out from the same records that the session handlers list, so the flag and
// the summary agree. A world with no records gets false.
customerFacts((world) => ({ warnings: { phpSessionBlocked: blockedSessions(world).length > 0 } }))

/**
 * In milliseconds, to be subtracted from Date.now().
 */
const hour = 3_600_000

/**
 * Callers use the result without checking it, so an unknown id has to end in call.fail here rather
 * than come back as undefined.
 */
const known = (world: World, id: unknown, call: Call): HostedDomain =>
  findDomain(world, id) ?? call.fail(404, { message: 'No such domain' })

const domain = implement(DomainServiceHttpClient, {
  // A domain counts as unlinked while its siteId is falsy, which is the state unlinkDomain puts it
  // back into.
  getUnlinkedList: (_, world) => ({
    unlinked_domain: hosting(world)
      .domains.filter(({ siteId }) => !siteId)
      .map(({ id, fqdn }) => ({ id, fqdn })),
  }),
  // The three listed ssl values, two of them waiting states, count as having no certificate; every
  // other value gives has_ssl true. HTTP/2 support follows the customer's plan, while http_version
  // follows the domain's own flag.
  getHttpInfo({ domain_id }, world, call) {
    const { fqdn, isHttpsForced, isHttp2, ssl } = known(world, domain_id, call)
    return {
      domain: { fqdn },
      force_https: isHttpsForced,
      http_version: isHttp2 ? '2' : '1.1',
      http2_server_support: customer(world).plan.group !== 'free',
      has_ssl: !['none', 'le_wait', 'wle_wait'].includes(ssl),
    }
  },
  // redis_session is the switch of this domain, redis_service tells whether the account has the
  // Redis addon at all; the two can differ.
  getPhpSettings({ domain_id }, world, call) {
    const { phpVersion, isCgi, isRedisSession, directives } = known(world, domain_id, call)
    return {
      php_version: phpVersion,
      cgi_enabled: isCgi,
      redis_session: isRedisSession,
      redis_service: Boolean(addons(world).redis),
      user_php_directive: directives,
    }
  },
  // The three settings are overwritten together, so the request has to carry all of them:
  // Object.assign copies an undefined value too.
  updatePhpSettings({ domain_id, php_version, cgi_enabled, user_php_directive }, world, call) {
    const own = known(world, domain_id, call)
    Object.assign(own, { phpVersion: php_version, isCgi: cgi_enabled, directives: user_php_directive })
    announce(world)
    return {}
  },
  // ensureRedis is reached only when switching on, since the && stops at a false redis_status;
  // switching off therefore cannot be refused for money. It runs before the flag is written, so a
  // refusal leaves the domain as it was.
  setRedisSessionStatus({ domain_id, redis_status }, world, call) {
    const own = known(world, domain_id, call)
    if (redis_status && !ensureRedis(world)) return refuse('MONEY_NOT_ENOUGH')
    own.isRedisSession = redis_status
    return { success: true }
  },
  // Sets the account-wide flag on the customer and leaves the isRedisSession of the single domains
  // alone.
  setGlobalRedisSessionStatus({ redis_status }, world) {
    if (redis_status && !ensureRedis(world)) return refuse('MONEY_NOT_ENOUGH')
    customer(world).isPhpRedisSession = redis_status
    return { success: true }
  },
  // The request names no target state, so each accepted call flips the flag and two in a row
  // cancel out. A moving account is refused first, whatever certificate the domain has.
  setForceHttpsStatus({ domain_id }, world, call) {
    const own = known(world, domain_id, call)
    if (customer(world).isMoving) return refuse('ACCOUNT_MOVING')
    if (own.ssl === 'none') return refuse('SSL_CERTIFICATE_REQUIRED')
    own.isHttpsForced = !own.isHttpsForced
    return { success: true }
  },
  // Without a certificate an ALLOW is not refused but leaves HTTP/2 off, so the caller must read
  // the returned version: ALLOW with ssl 'none' answers '1.1'.
  setHttp2Status({ domain_id, mode }, world, call) {
    const own = known(world, domain_id, call)
    own.isHttp2 = mode === 'ALLOW' && own.ssl !== 'none'
    return { http_version: own.isHttp2 ? '2' : '1.1' }
  },
})

const site = implement(SiteServiceHttpClient, {
  getSiteList: (_, world) => ({ site: hosting(world).sites.map((own) => toSite(world, own)) }),
  getSuggestedDirectories: (_, world) => ({ directory: hosting(world).directories.map((name) => ({ name })) }),
  getSiteFtpList({ site_id }, world, call) {
    const own = findSite(world, site_id) ?? call.fail(404)
    // The closing slash keeps sites with a common prefix apart: for a site "shop", "/shop/files"
    // matches and "/shop2/files" does not. A path of exactly "/shop" is left out as well.
    const isInside = ({ path }: { path: string }) => path.startsWith(`/${own.name}/`)
    return {
      ftp: hosting(world)
        .ftp.filter(isInside)
        .map(({ login, path }) => ({ ftp_account: login, path })),
    }
  },
  createSite({ sitename }, world) {
    if (!sitename) return refuse('SITENAME_REQUIRED')
    // addSite gives back either the new site or a word for the reason it failed, so all three
    // words must be handled before the result can go to toSite.
    const made = addSite(world, sitename)
    if (made === 'taken') return refuse('SITE_ALREADY_EXIST')
    if (made === 'limit') return refuse('SITE_LIMIT_EXCEEDED')
    if (made === 'name') return refuse('SITENAME_INVALID')
    return { site: toSite(world, made) }
  },
  deleteSite({ site_id, delete_ftp }, world) {
    const own = findSite(world, site_id)
    if (!own) return refuse('SITE_NOT_FOUND')
    // delete_ftp is compared as text: only the string 'true' asks for the FTP accounts to go too,
    // and a missing value means false.
    removeSite(world, own, delete_ftp === 'true')
    return { success: true }
  },
  linkDomain({ site_id, domain_id }, world) {
    const own = findSite(world, site_id)
    const linked = findDomain(world, domain_id)
    if (!own) return refuse('SITE_NOT_FOUND')
    if (!linked) return refuse('DOMAIN_NOT_FOUND')
    // A domain belongs to one site at a time. Linking again is refused even for the site it
    // already has, so moving it takes an unlinkDomain first.
    if (linked.siteId) return refuse('DOMAIN_LINK_NOT_AVAILABLE')
    linked.siteId = own.id
    announce(world)
    return { site: toSite(world, own) }
  },
  unlinkDomain({ site_id, domain_id }, world) {
    const own = findSite(world, site_id)
    const linked = findDomain(world, domain_id)
    if (!own) return refuse('SITE_NOT_FOUND')
    if (!linked) return refuse('DOMAIN_NOT_FOUND')
    // This covers both a domain with no site and one linked to another site; a site can release
    // only its own domains.
    if (linked.siteId !== own.id) return refuse('DOMAIN_NOT_LINKED_TO_ANY_SITE')
    linked.siteId = undefined
    announce(world)
    return { site: toSite(world, own) }
  },
})

const terminal = implement(TerminalServiceHttpClient, {
  setSshStatus(_, world) {
    const own = customer(world)
    if (own.plan.group === 'free') return refuse('UNAVAILABLE_FREE_HOSTING')
    // A toggle like the forced HTTPS one: the request carries no wanted state. createSession
    // depends on the flag set here.
    own.isSshEnabled = !own.isSshEnabled
    return {}
  },
  createSession: (_, world) => (customer(world).isSshEnabled ? {} : refuse('SHELL_DISABLED')),
})

const phpSession = implement(PhpSessionServiceHttpClient, {
  // Groups the records by domain. The Set keeps the order of first appearance, and the shop's two
  // records of 33 and 61 seconds become times 2 and seconds 94.
  getBlockedPhpSessionSummary(_, world) {
    const records = blockedSessions(world)
    const domains = [...new Set(records.map(({ domain }) => domain))]
    return {
      summary: domains.map((domain) => {
        const own = records.filter((record) => record.domain === domain)
        return { domain, times: own.length, seconds: own.reduce((sum, { seconds }) => sum + seconds, 0) }
      }),
    }
  },
  // Dates are made at request time: the first record of the domain is two hours old, the next
  // three, and so on. The index is taken after the filter, so each domain starts again at two
  // hours.
  getBlockedPhpSessionDetails: ({ domain }, world) => ({
    record: blockedSessions(world)
      .filter((record) => record.domain === domain)
      .map(({ uri, file, line, seconds }, index) => ({
        date: moscowTime(Date.now() - (index + 2) * hour),
        uri,
        file,
        line,
        seconds,
      })),
  }),
  // Nothing is mailed; the report is a line in the console, and so is the one for a single site.
  sendBlockedPhpSessionReport(_, world) {
    console.log(`[demo provider] ${world.login}: report on all sites sent to ${customer(world).contactEmail}`)
    return {}
  },
  sendBlockedPhpSessionSiteReport({ domain }, world) {
    console.log(`[demo provider] ${world.login}: report on ${domain} sent to ${customer(world).contactEmail}`)
    return {}
  },
})

/**
 * The directive list is the same for every world, so its handler takes no arguments.
 */
export default [
  ...domain,
  ...site,
  ...terminal,
  ...phpSession,
  ...implement(PhpServiceHttpClient, { getDirectiveList: () => ({ php_directive: phpDirectives }) }),
]
