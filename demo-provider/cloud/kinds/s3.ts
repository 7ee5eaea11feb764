/*
 * Defines S3 storage as a kind of cloud service: one configuration, the starting buckets and the
 * check of an order. The slug ties things together, since used size and attached CDN are both
 * looked up by it. Those two are worked out at each reading, so they follow later changes in the
 * world without being updated.
 */
import { randomBytes } from 'node:crypto'
import type { Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { FtpStatus, S3Storage } from '@/service-definitions/cloudS3.v1'
import type { World } from '../../server/world'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'
import { services } from '../services'
import { bucketPrefix, emptyBucket, newKeys, usedSize } from '../storage/buckets'

const bucket: ServiceConfiguration = { id: 'ru1_s3_v1', type: 'S_3', region: 'ru1', price_day: 0.07, price_month: 2.1 }

const newStorage = (world: World, slug: string, isPublic = false, status: FtpStatus = 'DISABLED'): S3Storage => ({
  ...newKeys(world),
  public: isPublic,
  ftp: { host: 'ftp.storage.zorun.example', port: 21, login: slug, password: randomBytes(8).toString('hex'), status },
  sftp: { host: 'sftp.storage.zorun.example', status },
  // Copying the storage with a spread would turn this getter and the next into fixed values, so
  // the object should be passed on whole.
  get quota_used_size() {
    return String(usedSize(world, slug))
  },
  get attached_cdn() {
    const cdn = services(world).find((service) => service.cdn?.source_domain?.source_service_slug === slug)
    return cdn && { service_id: cdn.id, service_display_name: cdn.display_name, service_slug: cdn.slug }
  },
})

export default {
  key: 's3',
  configurations: [bucket],
  neededBalance: 10,
  keepsSlug: true,
  seed(world) {
    // The name is used as the slug of the storage too. An s3 among the facts replaces the default
    // one.
    const storage = (name: string, age: number, facts: Partial<Service> = {}) =>
      newService(name, bucket, age, { s3: newStorage(world, name), ...facts })
    const s3 = newStorage(world, 'shop-images', true, 'ENABLED')
    s3.cors = [{ id: 'shop', fqdn: 'https://shop.example', http_method: ['GET', 'HEAD'], cache_ttl: '3600' }]
    return [
      storage('shop-images', 150, { s3, project_id: projectIds.shop, ...pinnedAt('k') }),
      storage('documents', 20, { description: 'Договоры и сканы' }),
      storage('ftp-blocked', 200, { s3: newStorage(world, 'ftp-blocked', false, 'BLOCKED') }),
      storage('unmanaged', 300, { manage_enabled: undefined }),
      storage('unpaid-archive', 400, { status: 'SUSPENDED', status_details: 'SUSPENDED_INSUFFICIENT_FUNDS' }),
      ...Array.from({ length: 40 }, (_, index) =>
        storage(`album-${index + 1}`, 80 - index, { project_id: projectIds.media }),
      ),
    ]
  },
  create({ s3_params }, _, world) {
    // A missing bucket name leaves a slug that ends in "-", which the pattern below refuses
    // because the last character must be a letter or digit.
    const slug = `${bucketPrefix(world)}-${s3_params?.bucket_name ?? ''}`
    // Prefix and name count together: 3 to 63 characters in all.
    if (!/^[a-z\d._-]{2,62}[a-z\d]$/.test(slug)) return 'INVALID_BUCKET_NAME'
    if (services(world).some((service) => service.slug === slug)) return 'BUCKET_NAME_ALREADY_EXISTS'
    // Reached only after both checks, so a refused order leaves the buckets as they were.
    emptyBucket(world, slug)
    return { slug, s3: newStorage(world, slug, s3_params?.public) }
  },
} satisfies ServiceKind
