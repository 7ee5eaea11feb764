/*
 * Supplies the summary charts with figures, chart definitions and two flags, all following the
 * server that `vps` returns.
 */
import { computed } from 'vue'
import { machineCharts, useStats } from '@/cloud/console'
import type { VpsInfo } from '@/service-definitions/vps.v1'
import { useVpsStore } from '../vpsStore'
import { readServerLoad, toStatsService } from './serverStats'

/** Processor and memory of a server. Nothing is asked about a placeholder, which the back end doesn't know. */
export function useServerInfoCharts(vps: () => VpsInfo) {
  const vpsStore = useVpsStore()
  const isPlaceholder = computed(() => vpsStore.isFakeVps(vps()))
  const stats = useStats({
    request: (period, options) => readServerLoad(vps().id, period, options),
    key: () => vps().id,
    when: () => !isPlaceholder.value,
    toasts: 'all',
    staysIfGone: true,
  })
  const hasNoData = computed(() => {
    // Before the first reply this is false, so waiting isn't taken for a lack of figures. A single
    // value in either series is enough to count as data.
    const reply = stats.shown?.reply
    return !!reply && !reply.cpu?.value?.length && !reply.memory?.value?.length
  })
  const charts = computed(() => machineCharts(toStatsService(vps()), `cloud-info-charts-${vps().id}`))
  return { stats, charts, isPlaceholder, hasNoData }
}
