import type { Service } from '@/service-definitions/cloud.v1'
import type { Mark } from '@/shell/statistics/metrics'

export const goalValuesOf = (service: Service) => ({ db: service.configuration_id })

/** For `v-metrics`: a click is counted together with the service's configuration. */
export const serviceMark = (id: string, service: Service, values = {}): Mark => [
  id,
  { ...goalValuesOf(service), ...values },
]
