import type { CloudEvents } from '@/cloud/console'
import { accept, ifNotFound, ifRefused, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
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

export async function listClusters(query: ClusterListQuery, options?: RequestOptions) {
  const { cluster_data } = await unlessRefused(
    createServiceClient(ClusterServiceHttpClient).getClusterList(query, options),
  )
  const { cluster_info: clusters = [], total_count = clusters.length } = cluster_data ?? {}
  return { clusters, totalCount: Number(total_count) }
}

export async function readGroups(cluster_id: string, options?: RequestOptions) {
  const service = createServiceClient(WorkerGroupServiceHttpClient)
  return (await unlessRefused(service.getWorkerGroupList({ cluster_id }, options))).group ?? []
}

/** Nothing where it is gone; an empty reply doesn't say that. */
export function readCluster(cluster_id: string, options?: RequestOptions) {
  const request = createServiceClient(ClusterServiceHttpClient).getCluster({ cluster_id }, options)
  return accept(request, 'cluster').catch(ifRefused('CLUSTER_NOT_FOUND', undefined)).catch(ifNotFound(undefined))
}
