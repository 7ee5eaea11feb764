import { randomUUID } from 'node:crypto'
import type { CreateServiceRequest, Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import { daysAgo } from '../server/dates'
import type { World } from '../server/world'
import { slugOf } from './account'
import type { Fields } from './listLanguage'
import { projectIds } from './projects'

/** What a product adds to the table of cloud services: the default export of a file in `kinds`. */
export interface ServiceKind {
  /** "s3" is ordered with `s3_params` and refused with `s3_error`. */
  key: 'mysql' | 'postgresql' | 's3' | 'cdn' | 'network_drive'
  configurations: ServiceConfiguration[]
  /** Billed by use: offered at 0 roubles, but ordered only with so much money on the account. */
  neededBalance?: number
  /** Fields to filter and sort by, beside those that every service has. */
  fields?: Fields<Service>
  /** The service's address stays when it is renamed. */
  keepsSlug?: boolean
  /** What a world starts with. */
  seed(world: World): Service[]
  /** The kind's own part of a new record, or the code that refuses the order. */
  create(request: CreateServiceRequest, configuration: ServiceConfiguration, world: World): Partial<Service> | string
  /** The order has been accepted. */
  ordered?(service: Service, request: CreateServiceRequest, world: World): void
  /** Brings the kind's own part up to a new configuration. */
  reconfigured?(service: Service, configuration: ServiceConfiguration): void
  /** Where a refused order is answered with more than its code. */
  refusalOf?(code: string, request: CreateServiceRequest, world: World): object
}

export const newService = (
  display_name: string,
  configuration: ServiceConfiguration,
  age: number,
  facts: Partial<Service> = {},
): Service => ({
  id: randomUUID(),
  slug: slugOf(display_name),
  display_name,
  description: '',
  type: configuration.type,
  status: 'RUNNING',
  configuration_id: configuration.id,
  region: configuration.region,
  project_id: projectIds.default,
  created_at: daysAgo(age),
  price_day: configuration.price_day,
  price_month: configuration.price_month,
  manage_enabled: true,
  ...facts,
})
