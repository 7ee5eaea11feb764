import type { K8sLimits, NetworkInfo } from '@/service-definitions/k8s.v1'

type Span = [min: number, max: number]
interface Capacity {
  /** Nodes per cluster. */
  npc: Span
  /** Pods per node. */
  ppn: Span
}
/** Within the customer's limits; `real` is what the addresses alone would admit. */
type NetworkExtremums = Capacity & { real: Capacity }

/** `pods` and `nodes` are prefix lengths: of the pods' network, and of each node's share of it. */
export function networkExtremums(
  { pods, nodes }: { pods: number; nodes: number },
  limits: K8sLimits,
): NetworkExtremums {
  const upTo = (max: number): Span => [Math.min(1, max), max]
  const nodeCount = Math.floor(2 ** (nodes - pods))
  const podCount = Math.max(0, 2 ** (32 - nodes) - 2)
  return {
    npc: upTo(Math.min(nodeCount, limits.nodes_per_cluster_limit)),
    ppn: upTo(Math.min(podCount, limits.pods_per_node_limit)),
    real: { npc: upTo(nodeCount), ppn: upTo(podCount) },
  }
}

const prefixOf = (cidr = '') => Number(cidr.split('/')[1])

/** All zeros where the network is not known in full. */
export function clusterNetwork(network: NetworkInfo | undefined, limits: K8sLimits) {
  const [services, pods] = [prefixOf(network?.service_cluster_ip), prefixOf(network?.cidr)]
  const nodes = Number(network?.subnet_mask_node)
  if (services && pods && nodes) return { extremum: networkExtremums({ pods, nodes }, limits), services, nodes }
  const none = (): Capacity => ({ npc: [0, 0], ppn: [0, 0] })
  return { extremum: { ...none(), real: none() }, services: 0, nodes: 0 }
}
