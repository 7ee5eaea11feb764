/*
 * Describes CDN resources as a kind of cloud service: their price, those that a world starts with,
 * and how a request for a new one is answered. Seeded and created resources get their record from
 * the same helper, which adds a technical domain to the customer's own. `create` returns either
 * the new service's facts or a code, and `refusalOf` makes the error reply from that code. The
 * code "_" means faulty domains: a code can't carry their list, so `refusalOf` works it out again.
 */
import { isIPv4 } from 'node:net'
import type { Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { CdnCreateCode, CdnCreateError, CdnResource, Settings } from '@/service-definitions/cloudCdn.v1'
import { nextId } from '../../server/world'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'
import { findService, services } from '../services'
import { domainErrors } from '../storage/domains'

const resource: ServiceConfiguration = { id: 'ru1_cdn_v1', type: 'CDN', region: 'ru1', price_day: 1.5, price_month: 45 }
/**
 * Used twice: as the balance that this kind asks for, and as the amount told when funds are short.
 */
const neededBalance = 150

/**
 * Returns new objects at each call, so no two resources share settings. Some options are switched
 * by `enable` and others by `enabled`; the Settings type asks for that, so they can't be evened
 * out here.
 */
const everythingOn = (): Settings => ({
  caching_time: 86_400,
  follow_origin_redirect: { enable: true },
  caching_time_browser: { enable: true, time: 3600 },
  ignore_cookie: true,
  ignore_query_string: true,
  stale: { enable: true, type: ['HTTP_502', 'TIMEOUT'] },
  redirect_http_to_https: true,
  is_allowed_http_methods_locked: false,
  tokenized_url_secure_key: { enable: true, key: 'demoTokenKey2026', include_ip: true },
  allowed_http_methods: { enable: true, http_method: ['GET', 'HEAD', 'OPTIONS', 'POST'] },
  http3_enabled: true,
  gzip_compression: { enable: true },
  content_slice: true,
  static_request_headers: { enabled: true, value: { 'X-From': 'cdn' } },
  cors: { enabled: true, value: ['shop.example'], always: true },
  static_response_headers: { enable: true, header: [{ name: 'Vary', value: ['Origin', 'Accept'], always: true }] },
  response_headers_hiding_policy: { enabled: true, header: ['Server'] },
})

/**
 * The technical domain comes first and is WORKING whatever `status` says, as that applies to the
 * given names alone. `nextId` gives it a name of its own.
 */
const newResource = (names: string[] = [], status: 'WORKING' | 'WORKING_NO_SSL' = 'WORKING'): CdnResource => ({
  settings: { caching_time: 345_600 },
  source_domain: { domain: 'origin.example', source_service_type: 'DOMAIN', source_protocol: 'HTTPS' },
  resource_domain: [
    { domain: `r${nextId()}.cdn.zorun.example`, status: 'WORKING', is_technical: true },
    ...names.map((domain) => ({ domain, status })),
  ],
})

export default {
  key: 'cdn',
  configurations: [resource],
  neededBalance,
  fields: { 'cdn.resource_domain.domain': ({ cdn }) => cdn?.resource_domain?.map(({ domain }) => domain) },
  seed(world) {
    // `facts` comes after the plain `cdn` and so can replace it as a whole, not merge into it.
    const seeded = (name: string, age: number, facts: Partial<Service> = {}) =>
      newService(name, resource, age, { cdn: newResource(), ...facts })
    // The login is part of the name, so worlds with different logins have different domains.
    const client = (number: number) => `client${number}.studio-${world.login}.ru`
    const shop: CdnResource = {
      ...newResource([client(1)]),
      settings: everythingOn(),
      source_domain: {
        domain: 'shop-images.s3.ru1.storage.zorun.example',
        source_service_type: 'S3',
        source_protocol: 'HTTPS',
        source_service_slug: 'shop-images',
        source_service_display_name: 'shop-images',
        // Looked up each time it is read, not while the seed is being built, and undefined when no
        // service has that slug. Copying the object with a spread would read it once and fix the
        // id at that moment.
        get source_service_id() {
          return services(world).find(({ slug }) => slug === 'shop-images')?.id
        },
      },
    }
    // `as const` keeps 'POST' from widening to a plain string, which the type of the settings
    // would not accept.
    const locked = { is_allowed_http_methods_locked: true, allowed_http_methods: { http_method: ['POST' as const] } }
    // The ages are spread out on purpose of order: the gallery runs from 70.5 days down to 32.5 in
    // steps of 2, older than "in-repair" at 24 and younger than "uneven-stats" at 100.
    return [
      seeded('shop-static', 140, { cdn: shop, project_id: projectIds.shop, ...pinnedAt('p') }),
      seeded('no-ssl', 21, { cdn: newResource([client(2), client(3)], 'WORKING_NO_SSL') }),
      seeded('locked-methods', 22, { cdn: { ...newResource(), settings: locked } }),
      seeded('unpaid-cdn', 23, { status: 'SUSPENDED', status_details: 'SUSPENDED_INSUFFICIENT_FUNDS' }),
      seeded('in-repair', 24, { status: 'SUSPENDED', status_details: 'SUSPENDED_SERVICE_MAINTENANCE' }),
      ...['uneven-stats', 'no-stats', 'blog', 'docs', 'landing'].map((name, index) => seeded(name, 100 + index)),
      seeded('oldest', 500),
      ...Array.from({ length: 20 }, (_, index) =>
        seeded(`gallery-${index + 1}`, 70.5 - index * 2, { project_id: projectIds.media }),
      ),
    ]
  },
  create({ cdn_params, display_name }, _, world) {
    // Relies on `cdn_params` being there; a request without it would throw at this line.
    const { resource_domain: names, source_domain: source } = cdn_params!
    // May find nothing, which matters only for an S3 source. The checks below stop at the first
    // fault.
    const storage = findService(world, source.source_service_id)
    // Names must differ among CDN resources only; another kind of service may have the same one.
    if (services(world).some((other) => other.cdn && other.display_name === display_name))
      return 'CDN_NAME_ALREADY_EXISTS'
    if (source.source_service_type === 'S3' && !storage?.s3) return 'INVALID_SOURCE_SERVICE_ID'
    if (source.source_service_type === 'VPS' && !isIPv4(source.domain)) return 'SOURCE_INVALID_IP'
    // Counts the customer's names, without the technical domain: 10 are accepted, 11 are not.
    if (names.length > 10) return 'DOMAIN_LIMIT'
    if (domainErrors(world, names).length) return '_'
    // Spread after `source`, so the slug and name of the service found replace whatever the
    // request says. Both are undefined when there is none.
    const ofStorage = { source_service_slug: storage?.slug, source_service_display_name: storage?.display_name }
    return { cdn: { ...newResource(names), source_domain: { ...source, ...ofStorage } } }
  },
  refusalOf(code, { cdn_params }, world): CdnCreateError {
    // The same check as in `create`, with the same names, so it finds the same faults as long as
    // the world hasn't changed in between.
    if (code === '_') return { domain_error: domainErrors(world, cdn_params!.resource_domain) }
    // Codes without an entry give undefined, and spreading that adds nothing to the error. The two
    // listed here are not returned by `create` and have to come from its caller.
    const details = {
      INSUFFICIENT_FUNDS: { insufficient_funds_details: { needed_balance: neededBalance } },
      SERVICE_DISABLED: { message: 'Creation of CDN resources is temporarily unavailable.' },
    }[code]
    return { error: { code: code as CdnCreateCode, ...details } }
  },
} satisfies ServiceKind
