/** What is measured in a cluster. A node that does not run has no data; the "analytics" cluster is overloaded. */
import { StatisticServiceHttpClient, type ControlPlaneStats } from '@/service-definitions/k8s.v1'
import { findCluster, withCluster, type StoredCluster } from '../cloud/k8s/clusters'
import { datesOf, seriesOf, timesOf, valuesOf } from '../cloud/statistics'
import { implement } from '../server/implement'
import type { World } from '../server/world'

type Query = { cluster_id: string; period: string }
type Measure = 'cpu' | 'memory' | 'disk'

/**
 * The bounds are shares of whole. Memory usually lies between 0.4 and 0.65, so a whole of 4096
 * gives 1638.4 to 2662.4. Slug, name and measure together form the key, which keeps the curves of
 * different nodes and measures apart.
 */
function seriesFor(cluster: StoredCluster, period: string, name: string, measure: Measure, whole = 100) {
  const usual = { cpu: [0.05, 0.55], memory: [0.4, 0.65], disk: [0.22, 0.25] }[measure]
  // The overload raises only CPU and memory to 0.85 to 1 of the whole; the disk keeps its usual
  // 0.22 to 0.25.
  const [low, high] = cluster.slug === 'analytics' && measure !== 'disk' ? [0.85, 1] : usual
  return seriesOf(timesOf(period), cluster.slug + name + measure, low * whole, high * whole)
}

const ofControlPlane = (measure: Measure) =>
  withCluster((cluster, { period }: Query): ControlPlaneStats => {
    // A cluster without a node configuration is measured as if it had 1 CPU and 1024 MB.
    const { cpu = 1, memory_mb = 1024 } = cluster.configuration_info?.node_config_info ?? {}
    // CPU counts 100 for each core, so 2 cores make a whole of 200. Memory is measured in
    // megabytes and the disk out of 100.
    const whole = { cpu: cpu * 100, memory: memory_mb, disk: 100 }[measure]
    return { response_info: { data: [seriesFor(cluster, period, 'master', measure, whole)] } }
  })

/**
 * The group replies have the same shape but a different key for the data, so the caller passes
 * that key as field.
 */
const ofGroup = (measure: Measure, field: string) =>
  withCluster((cluster, { period, worker_group_id }: Query & { worker_group_id: string }) => {
    const group = cluster.worker_group.find(({ id }) => id === worker_group_id)
    if (!group) return { error: { code: 'WORKER_GROUP_NOT_FOUND' } }
    const { display_name = '', node_config } = group.group_configuration
    // As with the control plane, CPU counts 100 per core, so 4 cores usually give 20 to 220.
    // Memory is out of 100 here, not in megabytes.
    const series = (name = '') =>
      seriesFor(cluster, period, name, measure, measure === 'cpu' ? (node_config?.cpu ?? 1) * 100 : 100)
    // Nodes in another state are left out of node_info altogether. With no running node the
    // group's own series is undefined too, while node_info is an empty list.
    const running = group.node_info.filter(({ status }) => status === 'RUNNING')
    const node_info = running.map(({ id, name }) => ({ node_id: id, data: series(name) }))
    return { [field]: { data: running.length ? series(display_name) : undefined, node_info } }
  })

const namespaces = ['default', 'kube-system', 'monitoring', 'shop']

/**
 * The read callback names the counters of one endpoint and gets a count function already bound to
 * the namespace and the times. Dates and values come from the same times, so they match by index.
 * An unknown cluster yields an empty list, not a refusal. Counts are rounded: a failed value of
 * 0.6 becomes 1 and 0.4 becomes 0.
 */
const perNamespace =
  <Counts>(read: (count: (name: string, low: number, high: number) => number[]) => Counts) =>
  ({ cluster_id, period }: Query, world: World) => {
    const times = timesOf(period)
    const data = (findCluster(world, cluster_id) ? namespaces : []).map((namespace) => ({
      namespace,
      date: datesOf(times),
      ...read((name, low, high) => valuesOf(times, namespace + name, low, high).map(Math.round)),
    }))
    return { data }
  }

export default implement(StatisticServiceHttpClient, {
  getCpuControlPlane: ofControlPlane('cpu'),
  getMemoryControlPlane: ofControlPlane('memory'),
  getDiskUsageControlPlane: ofControlPlane('disk'),
  getCpuWorkerGroup: ofGroup('cpu', 'cpu_worker_group_info'),
  getMemoryWorkerGroup: ofGroup('memory', 'memory_worker_group_info'),
  getDiskUsageWorkerGroup: ofGroup('disk', 'disk_usage_worker_group_info'),
  getPodsStatus: perNamespace((count) => ({
    running: count('running', 8, 14),
    pending: count('pending', 0, 2),
    failed: count('failed', 0, 0.7),
    succeeded: count('succeeded', 2, 5),
    unknown: count('unknown', 0, 0),
  })),
  getRestartCount: perNamespace((count) => ({ restarts: count('restarts', 0, 3) })),
  // Lists the names without looking the cluster up, unlike perNamespace.
  getWorkload: () => ({ data: namespaces.map((namespace) => ({ namespace })) }),
})
