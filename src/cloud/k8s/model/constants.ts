import type { K8sLimits } from '@/service-definitions/k8s.v1'

export const K8S_CLUSTER_NAME_MAX_LENGTH = 25
export const K8S_CLUSTER_DESCRIPTION_MAX_LENGTH = 40
/** The longest name of a label's key, and the longest segment of the key's prefix. */
export const K8S_LABEL_NAME_MAX_LENGTH = 63
export const K8S_LABEL_PREFIX_MAX_LENGTH = 253
export const K8S_TAINT_FIELD_MAX_LENGTH = 63
export const K8S_CHART_REFRESH_PERIOD = 60_000

export const K8S_DEFAULT_WORKER_NODE = { cpu: 2, memory_mb: 4 * 1024, nvme_size: 40 * 1024 }

/** Stand in for the limits that the service leaves out. */
export const K8S_DEFAULT_LIMITS: K8sLimits = {
  cluster_limit: 3,
  worker_groups_per_cluster_limit: 10,
  nodes_per_cluster_limit: 50,
  pods_per_node_limit: 110,
}
