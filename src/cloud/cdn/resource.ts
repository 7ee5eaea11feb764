import type { ProductPages } from '@/cloud/console'
import { toShownName } from '@/core/text/domainNames'
import { t } from '@/core/text/i18n'
import type { Service } from '@/service-definitions/cloud.v1'
import type { CdnResource } from '@/service-definitions/cloudCdn.v1'

export const resourcePages: ProductPages = {
  kind: ['CDN'],
  reloadsSilently: true,
  listPath: '/cloud/cdn',
  shortName: 'CDN',
  titleEnd: () => t('CDN-ресурсы'),
  notFoundText: () => t('Такого CDN-ресурса не существует'),
}

export const resourcePath = ({ slug }: { slug: string }) => `/cloud/cdn/list/${encodeURIComponent(slug)}`

export function originText({ cdn }: Service) {
  const { source_service_type: kind, source_service_display_name: storage = '', domain = '' } = cdn?.source_domain ?? {}
  if (!kind) return ''
  return kind === 'S3' ? storage : toShownName(domain)
}

/** The customer's names under which a resource delivers. A lone name is the resource's own, however it is marked. */
export function attachedNames({ resource_domain: all = [] }: CdnResource = {}) {
  const own = all.length > 1 ? all.filter(({ domain, is_technical }) => domain && !is_technical) : []
  return own.map(({ domain }) => domain)
}
