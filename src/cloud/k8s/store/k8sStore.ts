import { computed } from 'vue'
import { unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { inLanguage } from '@/core/text/inLanguage'
import type { ClusterInfo, K8sLimits, K8sServiceStatus, WorkerGroup } from '@/service-definitions/k8s.v1'
import { defineTopicStore } from '@/session/topicStore'
import { countNodes } from '../model/cluster'
import { K8S_DEFAULT_LIMITS } from '../model/constants'
import { clusterNetwork, networkExtremums } from '../model/network'
import { defineConfigurator } from './configurator'
import { defineCurrentCluster } from './currentCluster'
import { createApi, listClusters } from './requests'

/**
 * What the pages of the section share. They read the plain members and wait for the loaders, `get…`, which go past the
 * cache; a loader that another cluster or region has overtaken ends in an abort error. A change goes through the resource
 * that shows it, which then reloads in every tab:
 *
 *     await store.resources.groups.change(() => accept(store.api.workerGroup.rebootNode(request), 'group', k8sRefusal))
 *
 * What needs no loaded data (statuses, maintenance windows, addresses) stands in `../model`.
 */
export const useK8sStore = defineTopicStore('k8s', (topic) => {
  const api = createApi()
  const configurator = defineConfigurator(topic, api)
  const current = defineCurrentCluster(topic, api)

  const clusterList = topic.resource({
    empty: (): ClusterInfo[] => [],
    showsKnownFirst: true,
    read: async (options) => (await listClusters({}, options)).clusters,
  })
  const limits = topic.resource<K8sLimits>({
    empty: () => K8S_DEFAULT_LIMITS,
    async read(options) {
      const { limit_info } = await unlessRefused(api.customer.getCustomerLimits({}, options))
      const limit = (name: keyof K8sLimits) => Number(limit_info?.[name] ?? K8S_DEFAULT_LIMITS[name])
      return {
        cluster_limit: limit('cluster_limit'),
        worker_groups_per_cluster_limit: limit('worker_groups_per_cluster_limit'),
        nodes_per_cluster_limit: limit('nodes_per_cluster_limit'),
        pods_per_node_limit: limit('pods_per_node_limit'),
      }
    },
  })
  const status = topic.resource<K8sServiceStatus>({
    empty: () => ({}),
    read: (options) => api.service.getStatus({}, options),
  })
  const maintenanceDefaults = topic.resource({
    empty: () => undefined,
    read: (options) => unlessRefused(api.cluster.getDefaultMaintenanceWindow({}, options)),
  })
  const labelsBlacklist = topic.resource({
    empty: (): string[] => [],
    read: async (options) =>
      (await unlessRefused(api.workerGroup.getWorkerGroupLabelsBlacklist({}, options))).key ?? [],
  })

  const getClusterNetwork = () => clusterNetwork(current.cluster.value?.network_info, limits.data)
  const maxNodesInCluster = computed(() => getClusterNetwork().extremum.npc[1] || limits.data.nodes_per_cluster_limit)

  return {
    api,
    ...configurator,
    ...current,
    resources: { ...current.resources, clusterList, limits },

    /** The price of one node. For a preset that is no longer sold, it is taken from a group that has it. */
    async getWorkerGroupPrice(...asked: Parameters<typeof configurator.getWorkerGroupPrice>) {
      const price = await configurator.getWorkerGroupPrice(...asked)
      const preset = asked[0]?.worker_group_configuration_preset_name
      if (price || !preset) return price
      const owner = current.groups.value.find(
        ({ group_configuration: own }) => own?.worker_group_configuration_preset_name === preset,
      )
      const nodes = owner?.group_configuration?.node_count
      return owner?.price_day && nodes ? { price_day: owner.price_day / nodes } : undefined
    },

    /** The size of a running group's nodes, whose preset may no longer be sold. */
    nodeSizeOf: ({ group_configuration: configuration }: Partial<WorkerGroup> = {}) =>
      configurator.getWorkerGroupNodeConfig(configuration) ?? configuration?.node_config,

    clusterList: computed(() => clusterList.data),
    getClusterList: () => clusterList.load(),

    limits: computed(() => limits.data),
    getLimits: ({ force = false } = {}) => (force ? limits.load() : limits.ensure()),
    /** What the current cluster's network and the customer's limit admit. */
    maxNodesInCluster,
    isMaxClusters: () => limits.isLoaded && clusterList.data.length >= limits.data.cluster_limit,
    isMaxWorkerGroupsInCluster: () =>
      limits.isLoaded && current.groups.value.length >= limits.data.worker_groups_per_cluster_limit,
    isMaxNodesInCluster: () => countNodes(current.groups.value) >= maxNodesInCluster.value,
    getClusterNetwork,
    getClusterNetworkExtremums: (prefixes: { pods: number; nodes: number }) => networkExtremums(prefixes, limits.data),

    status: computed(() => status.data),
    getStatus: () => status.load(),
    /** Markup in the customer's language; empty while the service runs. */
    unavailableMessage: computed(() => {
      const { unavailable } = status.data
      return unavailable ? inLanguage(unavailable, 'message') || t('Сервис временно недоступен') : ''
    }),

    defaultMaintenanceWindow: computed(() => maintenanceDefaults.data?.window_data),
    defaultMaintenanceStrategy: computed(() => {
      const strategy = maintenanceDefaults.data?.strategy
      return strategy && strategy !== 'UNDEFINED' ? strategy : 'STABLE_2'
    }),
    getDefaultMaintenanceWindow: () => maintenanceDefaults.load(),
    getDefaultMaintenanceStrategy: () => maintenanceDefaults.ensure(),

    getLabelsBlacklist: () => labelsBlacklist.load(),
    /** An entry that ends in "/" forbids every key with that prefix. */
    isLabelInBlacklist: (key: string) =>
      labelsBlacklist.data.some((entry) => (entry.endsWith('/') ? key.startsWith(entry) : key === entry)),
  }
})
