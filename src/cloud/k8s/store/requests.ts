import type { CloudEvents } from '@/cloud/console'
import { createNamedError } from '@/core/errors/errors'
import { ifNotFound } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import type { Refusal } from '@/service-definitions/defineService'
import {
  AddonServiceHttpClient,
  ClusterServiceHttpClient,
  ConfiguratorServiceHttpClient,
  CustomerServiceHttpClient,
  ServiceServiceHttpClient,
  StatisticServiceHttpClient,
  WorkerGroupServiceHttpClient,
  type ClusterListQuery,
} from '@/service-definitions/k8s.v1'
import { ClusterServiceHttpClient as ProtectedClusterServiceHttpClient } from '@/service-definitions/k8sProtected.v1'
import type { RequestOptions } from '@/service-definitions/request'

export const createApi = () => ({
  cluster: createServiceClient(ClusterServiceHttpClient),
  workerGroup: createServiceClient(WorkerGroupServiceHttpClient),
  addon: createServiceClient(AddonServiceHttpClient),
  statistic: createServiceClient(StatisticServiceHttpClient),
  configurator: createServiceClient(ConfiguratorServiceHttpClient),
  customer: createServiceClient(CustomerServiceHttpClient),
  service: createServiceClient(ServiceServiceHttpClient),
  protected: { cluster: createServiceClient(ProtectedClusterServiceHttpClient) },
})
export type K8sApi = ReturnType<typeof createApi>

export const clusterEvents: CloudEvents = { busTopic: 'k8s', livePrefix: 'cloud.k8s.cluster' }

/** For a read: a refusal must not pass for an empty answer. */
export function unlessRefused<Reply extends { error?: Refusal<string> }>(reply: Reply) {
  if (reply.error) throw createNamedError(reply.error)
  return reply
}

export async function listClusters(query: ClusterListQuery, options?: RequestOptions) {
  const reply = await createServiceClient(ClusterServiceHttpClient).getClusterList(query, options)
  const { cluster_info: clusters = [], total_count = clusters.length } = unlessRefused(reply).cluster_data ?? {}
  return { clusters, totalCount: Number(total_count) }
}

export async function readGroups(cluster_id: string, options?: RequestOptions) {
  const reply = await createServiceClient(WorkerGroupServiceHttpClient).getWorkerGroupList({ cluster_id }, options)
  return unlessRefused(reply).group ?? []
}

/** Nothing where it is gone. */
export async function readCluster(cluster_id: string, options?: RequestOptions) {
  const reply = await createServiceClient(ClusterServiceHttpClient)
    .getCluster({ cluster_id }, options)
    .catch(ifNotFound(undefined))
  return !reply || reply.error?.code === 'CLUSTER_NOT_FOUND' ? undefined : unlessRefused(reply).cluster
}
