/** The settings and statistics of storages. Their contents are the object store's. */
import { randomUUID } from 'node:crypto'
import type { Service } from '@/service-definitions/cloud.v1'
import {
  S3ServiceHttpClient,
  S3StatisticServiceHttpClient,
  type CorsRule,
  type S3Storage,
} from '@/service-definitions/cloudS3.v1'
import { announceService, findService, services } from '../cloud/services'
import { bucketPrefix, newKeys, usedSize } from '../cloud/storage/buckets'
import { refuseDomain } from '../cloud/storage/domains'
import { isDisabled, measured } from '../cloud/storage/traffic'
import { implement, refuse, type Call } from '../server/implement'
import type { World } from '../server/world'

/** A handler whose `apply` changes the storage, or gives the refusal. */
const change =
  <Request extends { service_id: string }, Refused = never>(
    apply: (request: Request, s3: S3Storage, world: World, service: Service) => Refused | undefined,
  ) =>
  (request: Request, world: World, call: Call) => {
    const service = findService(world, request.service_id)
    if (!service?.s3) return call.fail(404)
    const refused = isDisabled(world, service) ? refuse('SERVICE_DISABLED') : apply(request, service.s3, world, service)
    if (refused) return refused
    announceService(world, service, 'updated')
    return { s3: service.s3 }
  }

function refuseRule(rule: CorsRule) {
  const areHeaders = (names: string[] = []) => names.every((name) => /^[\w*-]+$/.test(name))
  if (!/^(\*|https?:\/\/[^/\s]+)$/.test(rule.fqdn ?? '')) return refuse('INVALID_DOMAIN')
  if (!rule.http_method?.length) return refuse('INVALID_HTTP_METHODS')
  if (!/^\d+$/.test(rule.cache_ttl ?? '0')) return refuse('INVALID_CACHE_TTL')
  if (!areHeaders(rule.access_control_allow_headers)) return refuse('INVALID_ALLOW_HEADERS')
  return areHeaders(rule.access_control_expose_headers) ? undefined : refuse('INVALID_EXPOSE_HEADERS')
}

export default [
  ...implement(S3ServiceHttpClient, {
    getQuota: () => ({}),
    getPrefix: (_, world) => ({ prefix: bucketPrefix(world) }),
    getPrice: (_, world) => ({
      bucket: services(world)
        .filter(({ s3 }) => s3)
        .map(({ slug, display_name, price_day }) => ({
          name: slug,
          display_name,
          storage_rate: price_day,
          storage_size: Math.ceil(usedSize(world, slug) / 1024 ** 2),
        })),
    }),
    changeAccessKey: change((_, s3, world) => void Object.assign(s3, newKeys(world))),
    changePublic: change((request, s3) => void (s3.public = request.public)),
    enableFtp: change(({ enable }, s3) => {
      if (s3.ftp!.status === 'BLOCKED') return refuse('SERVICE_DISABLED')
      s3.ftp!.status = s3.sftp!.status = enable ? 'ENABLED' : 'DISABLED'
    }),
    changeCors: change(({ cors }, s3) => {
      const refused = cors.map(refuseRule).find(Boolean)
      if (!refused) s3.cors = cors.map((rule) => ({ id: randomUUID(), ...rule }))
      return refused
    }),
    changeDomain: change(({ fqdn }, s3, world, service) => {
      const error = fqdn && refuseDomain(world, fqdn, service)
      if (error) return { error }
      s3.fqdn = fqdn
    }),
  }),

  ...implement(S3StatisticServiceHttpClient, {
    getRequest(...asked) {
      const series = measured(...asked)
      return {
        method_get: series('get', 900, 4200),
        method_head: series('head', 100, 700),
        method_put: series('put', 20, 300),
        method_post: series('post', 0, 40),
        method_delete: series('delete', 0, 25),
      }
    },
    getTraffic(...asked) {
      const series = measured(...asked)
      return { data_rx: series('rx', 5_000, 90_000), data_tx: series('tx', 80_000, 700_000) }
    },
    getNetwork(...asked) {
      const series = measured(...asked)
      return { data_rx: series('rx', 5, 200), data_tx: series('tx', 100, 2_500) }
    },
    getQuota: (...asked) => ({ size: measured(...asked)('size', 2_900_000, 3_150_000) }),
  }),
]
