/** The settings, names, cache and statistics of CDN resources. */
import type { Service } from '@/service-definitions/cloud.v1'
import {
  CdnServiceHttpClient,
  CdnStatisticServiceHttpClient,
  type CdnResource,
  type Settings,
} from '@/service-definitions/cloudCdn.v1'
import { billedDaily } from '../account/customer'
import { announceService, findService, services } from '../cloud/services'
import { domainErrors } from '../cloud/storage/domains'
import { isDisabled, measured } from '../cloud/storage/traffic'
import { implement, refuse, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import type { World } from '../server/world'

/** A handler for a resource that may be managed. */
const managed =
  <Request extends { service_id: string }, Reply>(
    handle: (request: Request, cdn: CdnResource, world: World, service: Service) => Reply,
  ) =>
  (request: Request, world: World, call: Call) => {
    // An unknown service and one that is no CDN resource both give 404, before the account's state
    // matters. Handlers can therefore use cdn without a check.
    const service = findService(world, request.service_id)
    if (!service?.cdn) return call.fail(404)
    return isDisabled(world, service) ? refuse('SERVICE_DISABLED') : handle(request, service.cdn, world, service)
  }

/**
 * The upper limit itself is allowed, and fractions are refused. The key matters only while the
 * token is enabled; then a missing key fails, since at least one letter or digit is required.
 */
const areValid = ({ caching_time, caching_time_browser, tokenized_url_secure_key: token }: Settings) =>
  [caching_time, caching_time_browser.time].every((time) => Number.isInteger(time) && time <= 31_536_000) &&
  (!token.enable || /^[a-z\d]{1,255}$/i.test(token.key ?? ''))

/** The job is the minute in which a resource takes no further full purge. */
const purges = new WeakMap<CdnResource, { isRunning: boolean }>()

/**
 * The price page and the daily charge read the same figures, so they cannot drift apart.
 */
const requests = { free_request_count: '1000000', billable_request_count: '240000', request_cost: 2.4 }
const hasResources = (world: World) => services(world).some(({ cdn }) => cdn)
// Registered when the module loads. The charge is one sum for the account, not one per resource:
// two resources still cost 2.4 a day, and none costs 0.
billedDaily((world) => (hasResources(world) ? requests.request_cost : 0))

export default [
  ...implement(CdnServiceHttpClient, {
    changeSetting: managed(({ settings }, cdn, world, service) => {
      if (!areValid(settings)) return refuse('INVALID_OPTION')
      // The lock is carried over from the stored settings, so a client cannot change it by sending
      // its own value. Everything else is replaced as a whole.
      cdn.settings = { ...settings, is_allowed_http_methods_locked: cdn.settings?.is_allowed_http_methods_locked }
      announceService(world, service, 'updated')
      return { cdn }
    }),
    changeResourceDomains: managed(({ domain: names }, cdn, world, service) => {
      // The limit counts the names asked for; technical ones are kept in addition.
      if (names.length > 10) return refuse('DOMAIN_LIMIT')
      const domain_error = domainErrors(world, names, service)
      if (domain_error.length) return { domain_errors: { domain_error } }
      // Technical names survive even when not asked for, and kept entries retain their status.
      // With t (technical), a and b stored, asking for b and c leaves t and b, drops a, and adds c
      // as CONFIGURING.
      const kept = cdn.resource_domain!.filter(({ domain, is_technical }) => is_technical || names.includes(domain))
      const added = names
        .filter((name) => !kept.some(({ domain }) => domain === name))
        .map((domain) => ({ domain, status: 'CONFIGURING' as const }))
      cdn.resource_domain = [...kept, ...added]
      // The callback holds the added entries themselves, so names that were already there are not
      // touched.
      startJob(world, 10_000, () => {
        for (const entry of added) Object.assign(entry, { status: 'WORKING' })
        announceService(world, service, 'updated')
      })
      announceService(world, service, 'updated')
      return { resource_domain: { resource_domain: cdn.resource_domain } }
    }),
    purgeAllCache: managed((_, cdn, world) => {
      if (purges.get(cdn)?.isRunning) return refuse('TOO_MANY_REQUESTS')
      // The cdn object is the key, so it must stay the same object for the wait to be remembered;
      // the handlers above change its fields and do not replace it.
      purges.set(cdn, startJob(world, 60_000))
      return { cdn }
    }),
    purgeCacheByPaths: managed((_, cdn) => ({ cdn })),
    preloadCacheByPaths: managed((_, cdn) => ({ cdn })),
    getPrice(_, world) {
      // Traffic is worked out from the price: a daily price of 3 gives an amount of 6144 and a
      // rate of 3. A missing price counts as 0.
      const cdn = services(world)
        .filter((service) => service.cdn)
        .map(({ id, display_name, price_day = 0 }) => ({
          cdn_service_id: id,
          display_name,
          traffic_amount: price_day * 2_048,
          traffic_rate: price_day,
        }))
      // The request figures appear under the same condition as the daily charge; without a
      // resource they are left out.
      return { required_topup_amount: 150, cdn, ...(hasResources(world) ? requests : {}) }
    },
    getSourceDomains: () => ({}),
    getIso3166Countries: () => ({}),
    getIso3166Regions: () => ({}),
  }),

  ...implement(CdnStatisticServiceHttpClient, {
    getRequest(...asked) {
      // The handler's arguments pass through unread, and the function that comes back makes one
      // series for each name, so the four series answer the same request.
      const series = measured(...asked)
      return {
        code_2xx: series('2xx', 4_000, 26_000),
        code_3xx: series('3xx', 100, 900),
        code_4xx: series('4xx', 10, 300),
        code_5xx: series('5xx', 0, 12),
      }
    },
    getTraffic: (...asked) => ({ data_tx: measured(...asked)('tx', 400_000, 3_000_000) }),
    getNetwork: (...asked) => ({ data_tx: measured(...asked)('rate', 200, 4_000) }),
  }),
]
