import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'

const bucket: ServiceConfiguration = { id: 'ru1_s3_v1', type: 'S_3', region: 'ru1', price_day: 0.07, price_month: 2.1 }

export default {
  key: 's3',
  configurations: [bucket],
  keepsSlug: true,
  seed: () => [
    newService('shop-images', bucket, 150, { project_id: projectIds.shop, ...pinnedAt('k') }),
    newService('unpaid-archive', bucket, 400, { status: 'SUSPENDED', status_details: 'SUSPENDED_INSUFFICIENT_FUNDS' }),
    ...Array.from({ length: 40 }, (_, index) =>
      newService(`album-${index + 1}`, bucket, 80 - index, { project_id: projectIds.media }),
    ),
  ],
  create: () => ({}),
} satisfies ServiceKind
