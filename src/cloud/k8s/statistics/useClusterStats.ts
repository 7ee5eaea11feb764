import { toRef } from 'vue'
import { statsPeriodName, useStats, type Stats, type StatsChart, type StatsPeriod } from '@/cloud/console'
import type { ClusterInfo, ClusterStatsQuery, StatisticPeriod } from '@/service-definitions/k8s.v1'
import type { RequestOptions } from '@/service-definitions/request'
import { K8S_CHART_REFRESH_PERIOD } from '../model/constants'
import { hasStatsWarning } from '../model/load'

/** The properties of whatever draws a cluster's statistics. */
export interface StatsScope {
  cluster: ClusterInfo
  period: StatsPeriod
}

export function useClusterStats<Reply>(
  scope: StatsScope,
  request: (query: ClusterStatsQuery, options: RequestOptions) => Promise<Reply>,
  options: { key?: () => unknown; when?: () => boolean } = {},
) {
  return useStats({
    request: (period, requestOptions) =>
      request({ cluster_id: scope.cluster.id, period: statsPeriodName(period) as StatisticPeriod }, requestOptions),
    period: toRef(scope, 'period'),
    interval: K8S_CHART_REFRESH_PERIOD,
    staysIfGone: true,
    ...options,
  })
}

export const isOverloaded = <Reply>({ shown }: Stats<Reply>, { lines, max = 100 }: StatsChart<Reply>) =>
  !!shown &&
  hasStatsWarning(
    lines.map(({ points }) => points(shown.reply, shown.period)),
    max,
  )
