/** What each chart of a cluster draws of its reply. */
import { fillStatsGaps, type StatsChart } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type {
  ControlPlaneStats,
  K8sSeries,
  MasterNodeConfig,
  PodsStatusSeries,
  RestartCountSeries,
  WorkerGroupSeries,
} from '@/service-definitions/k8s.v1'
import { measured } from '@/uikit/text/figures'

export type GroupLoad = Record<'cpu' | 'memory' | 'disk', WorkerGroupSeries | undefined>
type ByNamespace<Series> = { data?: Series[] }

const line = <Reply>(
  label: string,
  pick: (reply: Reply) => K8sSeries | undefined,
): StatsChart<Reply>['lines'][number] => ({
  label,
  points: (reply, period) => fillStatsGaps(pick(reply), period),
})

const common = { group: 'k8s-statistics', hasLegend: false, axisWidth: 50 }
const inUnit = (unit: string) => ({ ...common, value: (value: number) => measured(value, unit) })
const counted = { ...common, value: (count: number) => measured(count), suggestedMax: 10 }
/** Each core counts for 100 %. */
const cpuAxis = (cores?: number) => (cores || 1) * 100

const firstSeries = ({ response_info }: ControlPlaneStats) => response_info?.data?.[0]
function inUnitsOf(unit: number, reply: ControlPlaneStats) {
  const { date, value } = firstSeries(reply) ?? {}
  return { date, value: value?.map((size) => size && size / unit) }
}

/** For the cluster's own page: memory in percent of all. */
export const clusterLoadChart = (
  master?: MasterNodeConfig,
): StatsChart<[cpu: ControlPlaneStats, memory: ControlPlaneStats]> => ({
  title: t('Нагрузка на кластер'),
  lines: [
    line('CPU', ([cpu]) => firstSeries(cpu)),
    line(t('Потребление памяти'), ([, memory]) => inUnitsOf((master?.memory_mb || 1) / 100, memory)),
  ],
  ...inUnit('%'),
  hasLegend: true,
  max: cpuAxis(master?.cpu),
})

export const controlPlaneCpuChart = (cores?: number): StatsChart<ControlPlaneStats> => ({
  title: 'CPU',
  lines: [line(t('Нагрузка'), firstSeries)],
  ...inUnit('%'),
  max: cpuAxis(cores),
})

export const controlPlaneMemoryChart = (megabytes?: number): StatsChart<ControlPlaneStats> => ({
  title: t('Потребление памяти'),
  lines: [line(t('Занято'), (reply) => inUnitsOf(1024, reply))],
  ...inUnit(t('ГБ')),
  max: (megabytes || 1024) / 1024,
})

export const controlPlaneDiskChart = (): StatsChart<ControlPlaneStats> => ({
  title: t('Утилизация диска'),
  lines: [line(t('Нагрузка'), firstSeries)],
  ...inUnit('%'),
  suggestedMax: 100,
})

const loadLines = (pick: (series?: WorkerGroupSeries) => K8sSeries | undefined) => [
  line<GroupLoad>('CPU', ({ cpu }) => pick(cpu)),
  line<GroupLoad>(t('Потребление памяти'), ({ memory }) => pick(memory)),
  line<GroupLoad>(t('Утилизация диска'), ({ disk }) => pick(disk)),
]

export const workerGroupChart = (name: string, cores?: number): StatsChart<GroupLoad> => ({
  title: t('Нагрузка на worker-группу {0}', [name]),
  lines: loadLines((series) => series?.data),
  ...inUnit('%'),
  max: cpuAxis(cores),
})

export const nodeChart = (nodeId?: string, cores?: number): StatsChart<GroupLoad> => ({
  title: t('Нагрузка по ноде'),
  lines: loadLines((series) => series?.node_info?.find(({ node_id }) => node_id === nodeId)?.data),
  ...inUnit('%'),
  max: cpuAxis(cores),
})

const countLine = <Name extends string>(label: string, name: Name, namespace?: string) =>
  line<ByNamespace<{ namespace?: string; date?: string[] } & Partial<Record<Name, number[]>>>>(label, ({ data }) => {
    const entry = data?.find((candidate) => candidate.namespace === namespace)
    return { date: entry?.date, value: entry?.[name] }
  })

export const podsChart = (namespace?: string): StatsChart<ByNamespace<PodsStatusSeries>> => ({
  title: t('Статус подов'),
  lines: [
    countLine('Running', 'running', namespace),
    countLine('Pending', 'pending', namespace),
    countLine('Failed', 'failed', namespace),
    countLine('Succeeded', 'succeeded', namespace),
    countLine('Unknown', 'unknown', namespace),
  ],
  ...counted,
})

export const restartsChart = (namespace?: string): StatsChart<ByNamespace<RestartCountSeries>> => ({
  title: t('Рестарт контейнеров'),
  lines: [countLine(t('Рестарты'), 'restarts', namespace)],
  ...counted,
})
