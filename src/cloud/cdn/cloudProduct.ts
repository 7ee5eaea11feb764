import { billedGroup, type BilledItem, type CloudProduct } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { CdnServiceHttpClient } from '@/service-definitions/cloudCdn.v1'
import { formatSize } from '@/uikit/text/sizes'
import { resourcePath } from './resource'

export const cdnProduct: CloudProduct = {
  serviceCard: { types: ['CDN'], load: () => import('./list/CloudProjectsCommonCloudCdnCard.vue') },
  createEntry: () => ({
    title: 'CDN',
    description: t('Быстрая доставка контента с серверов, ближайших к вашим посетителям'),
    icon: 'cdn-20-outlined',
    path: '/cloud/cdn/create',
    order: 50,
  }),
  async loadBilledGroups(options, services) {
    const prices = await createServiceClient(CdnServiceHttpClient).getPrice({}, options)
    const resources = await services
    const items = (prices.cdn ?? []).map(
      ({ cdn_service_id, display_name = '', traffic_amount, traffic_rate }): BilledItem => {
        const resource = resources.find(({ id }) => id === cdn_service_id)
        return {
          name: `${display_name} ${formatSize(traffic_amount, { fromUnit: 'MB', fraction: 0 })}`,
          totalRate: Number(traffic_rate) || 0,
          dateOrder: resource?.created_at,
          link: resource ? resourcePath(resource) : '',
          icon2x: '/assets/img/cloud/cdn/cdn-service-icon.png',
          avatarType: 'CDN',
          avatarId: resource?.id,
        }
      },
    )
    const cdnRequestCost = Number(prices.request_cost) || 0
    return [
      {
        ...billedGroup(t('CDN-ресурсы'), items, cdnRequestCost),
        cdnRequestCost,
        cdnFreeRequestCount: Number(prices.free_request_count) || 0,
        cdnBillableRequestCount: Number(prices.billable_request_count) || 0,
      },
    ]
  },
}
