import type { ProductPages } from '@/cloud/console'
import { S3_HOST_SUFFIX } from '@/core/constants'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import { formatSize } from '@/uikit/text/sizes'

export type S3ServiceModel = ReturnType<typeof toS3ServiceModel>

/** A storage as screens and the bucket client need it: nothing is absent. */
export const toS3ServiceModel = ({ slug = '', s3 }: Pick<Service, 'slug' | 's3'>) => ({
  slug,
  accessKey: s3?.access_key ?? '',
  secretKey: s3?.secret_key ?? '',
  fqdn: s3?.fqdn ?? '',
  /** The bucket's own host name. */
  publicUrl: slug + S3_HOST_SUFFIX,
  isPublic: !!s3?.public,
  isFtpEnable: s3?.ftp?.status === 'ENABLED',
  ftpStatusIsBlocked: s3?.ftp?.status === 'BLOCKED',
  ftpHost: s3?.ftp?.host ?? '',
  ftpLogin: s3?.ftp?.login ?? '',
  ftpPassword: s3?.ftp?.password ?? '',
  ftpPort: String(s3?.ftp?.port ?? ''),
  sftpHost: s3?.sftp?.host ?? '',
})

export const storagePages: ProductPages = {
  kind: (service) => !!service.s3,
  listPath: '/cloud/s3',
  shortName: 'S3',
  notFoundText: () => t('Такого объектного хранилища не существует'),
}

export const storagePath = ({ slug }: { slug: string }) => `/cloud/s3/${encodeURIComponent(slug)}`

export const formatUsedSize = ({ s3 }: Service) => formatSize(Number(s3?.quota_used_size) || 0, { trailingZero: false })
