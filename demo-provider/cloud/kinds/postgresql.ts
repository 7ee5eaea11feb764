import { randomUUID } from 'node:crypto'
import type { ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { projectIds } from '../projects'
import { newService, type ServiceKind } from '../serviceKind'

const configurations = (['POSTGRESQL164', 'POSTGRESQL15', 'POSTGRESQL14'] as const).map(
  (type): ServiceConfiguration => ({
    id: `ru1_${type.toLowerCase()}_1`,
    type,
    region: 'ru1',
    price_day: 27.5,
    price_month: 825,
  }),
)

export default {
  key: 'postgresql',
  configurations,
  seed: () => [
    newService('analytics', configurations[0], 45, { monitorable_resources: [randomUUID()] }),
    newService('media-index', configurations[1], 90, {
      project_id: projectIds.media,
      restoring: true,
      monitorable_resources: [randomUUID()],
    }),
  ],
  create: () => ({ monitorable_resources: [randomUUID()] }),
} satisfies ServiceKind
