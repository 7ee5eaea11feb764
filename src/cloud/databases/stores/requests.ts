/*
 * Gives the stores their service clients and reads the database sizes on offer. The keys of
 * `clients` are the engines' names, which lets the settings store pick one with `clients[engine]`.
 */
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'
import { MysqlServiceHttpClient, PostgresqlServiceHttpClient } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { filterDatabaseConfigurations } from '../model/configurations'

export const clients = {
  mysql: () => createServiceClient(MysqlServiceHttpClient),
  postgresql: () => createServiceClient(PostgresqlServiceHttpClient),
}

/**
 * The list comes from the general cloud service, so the database configurations are picked out
 * here.
 */
export async function readDatabaseConfigurations(options: RequestOptions) {
  const { configuration } = await createServiceClient(CloudServiceHttpClient).getConfigurationList({}, options)
  return filterDatabaseConfigurations(configuration)
}
