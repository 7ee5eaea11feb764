import { computed } from 'vue'
import { fillStatsGaps, useStats } from '@/cloud/console'
import type { ClusterInfo, WorkerGroup } from '@/service-definitions/k8s.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { K8S_CHART_REFRESH_PERIOD } from '../model/constants'
import { hasStatsWarning } from '../model/load'
import { useK8sStore } from '../store/k8sStore'

/** Whether one of the cluster's groups has come near the end of its CPU or memory within the last hour. */
export function useWorkerShortage({ id: cluster_id, region }: ClusterInfo) {
  const store = useK8sStore()
  const { statistic } = store.api

  async function coresOf(group: WorkerGroup) {
    if (!store.nodeSizeOf(group)) await store.getWorkerGroupPresets({ region: region?.id })
    return store.nodeSizeOf(group)?.cpu || Infinity
  }

  async function isShort(group: WorkerGroup, options: RequestOptions) {
    const query = { cluster_id, worker_group_id: group.id, period: 'HOUR' as const }
    const [cpu, memory, cores] = await Promise.all([
      statistic.getCpuWorkerGroup(query, options),
      statistic.getMemoryWorkerGroup(query, options),
      coresOf(group),
    ])
    const series = [cpu.cpu_worker_group_info, memory.memory_worker_group_info]
    return hasStatsWarning(
      series.map((info) => fillStatsGaps(info?.data, query.period)),
      cores * 100,
    )
  }

  const stats = useStats({
    request: (_, options) => Promise.all(store.groups.map((group) => isShort(group, options))),
    key: () => store.groups.map(({ id }) => id).join(),
    interval: K8S_CHART_REFRESH_PERIOD,
    toasts: 'none',
    staysIfGone: true,
  })
  return computed(() => stats.shown?.reply.includes(true) ?? false)
}
