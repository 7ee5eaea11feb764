import { randomUUID } from 'node:crypto'
import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { projectIds } from '../projects'
import { pinnedAt } from '../ranks'
import { newService, type ServiceKind } from '../serviceKind'

const configurations = (['MYSQL84', 'MYSQL8', 'MYSQL5'] as const).map((type): ServiceConfiguration => ({
  id: `ru1_${type.toLowerCase()}_1`,
  type,
  region: 'ru1',
  price_day: 23,
  price_month: 690,
}))

export default {
  key: 'mysql',
  configurations,
  seed: () => [
    newService('shop-orders', configurations[0], 160, {
      description: 'Заказы и покупатели',
      project_id: projectIds.shop,
      monitorable_resources: [randomUUID()],
      ...pinnedAt('f'),
    }),
    newService('old-forum', configurations[2], 700, {
      status: 'SUSPENDED',
      status_details: 'SUSPENDED_SERVICE_MAINTENANCE',
      monitorable_resources: [],
    }),
  ],
  create: () => ({ monitorable_resources: [randomUUID()] }),
} satisfies ServiceKind
