import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'

const resource: ServiceConfiguration = { id: 'ru1_cdn_v1', type: 'CDN', region: 'ru1', price_day: 1.5, price_month: 45 }

export default {
  key: 'cdn',
  configurations: [resource],
  seed: () => [
    newService('shop-static', resource, 140, { project_id: projectIds.shop, ...pinnedAt('p') }),
    ...Array.from({ length: 20 }, (_, index) =>
      newService(`gallery-${index + 1}`, resource, 70.5 - index * 2, { project_id: projectIds.media }),
    ),
  ],
  create: () => ({}),
} satisfies ServiceKind
