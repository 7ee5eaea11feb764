import { unlessDone } from '@/core/errors/lostReply'
import { ifNotFound } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { CloudServiceHttpClient } from '@/service-definitions/cloud.v1'
import { MysqlServiceHttpClient, PostgresqlServiceHttpClient } from '@/service-definitions/cloudDatabase.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { filterDatabaseConfigurations } from '../model/configurations'

export const clients = {
  mysql: () => createServiceClient(MysqlServiceHttpClient),
  postgresql: () => createServiceClient(PostgresqlServiceHttpClient),
}

export async function readDatabaseConfigurations(options: RequestOptions) {
  const { configuration } = await createServiceClient(CloudServiceHttpClient).getConfigurationList({}, options)
  return filterDatabaseConfigurations(configuration)
}

/** For a look after a lost reply: it joins no read that began before the change. */
export const lookUpOptions = () => ({ ...freshReadOptions(), share: false })

type Removal = { success?: boolean; error?: { code: string } }
const removed: Removal = { success: true }

/** What another tab has removed already, or this call with only its reply lost, counts as removed. */
export const removal = (request: Promise<Removal>, isThere: () => Promise<unknown>): Promise<Removal> =>
  request
    .catch(ifNotFound(removed))
    .then((reply) => reply ?? {})
    .catch(unlessDone(async () => !(await isThere()) && removed))
