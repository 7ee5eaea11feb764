import { t } from '@/core/text/i18n'
import type { AlertHistoryEntry, Comparator, Duration, Metric } from '@/service-definitions/vpsAlert.v1'
import { measured } from '@/uikit/text/figures'

export enum MonitoringMetric {
  CPU = 'CPU',
  BANDWIDTH_INBOUND_PRIVATE = 'BANDWIDTH_INBOUND_PRIVATE',
  BANDWIDTH_OUTBOUND_PRIVATE = 'BANDWIDTH_OUTBOUND_PRIVATE',
  BANDWIDTH_INBOUND = 'BANDWIDTH_INBOUND',
  BANDWIDTH_OUTBOUND = 'BANDWIDTH_OUTBOUND',
  DISK_READ = 'DISK_READ',
  DISK_WRITE = 'DISK_WRITE',
  MEMORY_UTILIZATION = 'MEMORY_UTILIZATION',
  DISK_UTILIZATION = 'DISK_UTILIZATION',
  DISK_SPACE_AVAILABLE = 'DISK_SPACE_AVAILABLE',
  LA_1 = 'LA_1',
  LA_5 = 'LA_5',
  LA_15 = 'LA_15',
}

/** Shown behind a metric's value; load averages have no unit. */
export const monitoringMetricUnits: Record<MonitoringMetric, string> = {
  CPU: '%',
  BANDWIDTH_INBOUND_PRIVATE: 'Mbps',
  BANDWIDTH_OUTBOUND_PRIVATE: 'Mbps',
  BANDWIDTH_INBOUND: 'Mbps',
  BANDWIDTH_OUTBOUND: 'Mbps',
  DISK_READ: 'MB/s',
  DISK_WRITE: 'MB/s',
  MEMORY_UTILIZATION: '%',
  DISK_UTILIZATION: '%',
  DISK_SPACE_AVAILABLE: 'GB',
  LA_1: '',
  LA_5: '',
  LA_15: '',
}

/** The metrics that rules can be made for, in the order of the menu; `max` is the highest threshold. */
export const offeredMetrics = () =>
  (
    [
      ['CPU', 'CPU', t('Загрузка CPU'), 'CPU Load', 99999],
      ['LA_1', 'LA', 'Load Average', 'LA', 99999.99],
      ['MEMORY_UTILIZATION', 'RAM', t('Использование памяти'), 'RAM utilization', 100],
      ['DISK_UTILIZATION', 'SSD', t('Использование диска'), 'Disk utilization', 100],
      [
        'DISK_SPACE_AVAILABLE',
        'Disk space available',
        t('Доступное пространство на диске'),
        'Disk space available',
        Infinity,
      ],
      [
        'BANDWIDTH_INBOUND_PRIVATE',
        'Private Bandwidth In.',
        t('Внутренний входящий трафик'),
        'Private Bandwidth Inbound',
        Infinity,
      ],
      [
        'BANDWIDTH_OUTBOUND_PRIVATE',
        'Private Bandwidth Out.',
        t('Внутренний исходящий трафик'),
        'Private Bandwidth Outbound',
        Infinity,
      ],
      [
        'BANDWIDTH_INBOUND',
        'External Bandwidth In.',
        t('Внешний входящий трафик'),
        'External Bandwidth Inbound',
        99999,
      ],
      [
        'BANDWIDTH_OUTBOUND',
        'External Bandwidth Out.',
        t('Внешний исходящий трафик'),
        'External Bandwidth Outbound',
        99999,
      ],
      ['DISK_WRITE', 'Disk Write', t('Запись на диск'), 'Disk write speed', 99999],
      ['DISK_READ', 'Disk Read', t('Чтение с диска'), 'Disk read speed', 99999],
    ] satisfies [Metric, string, string, string, number][]
  ).map(([metric, short, title, subtitle, max]) => ({ metric, short, title, subtitle, max }))

const minutes: Record<Duration, number> = { MIN_5: 5, MIN_10: 10, MIN_30: 30, MIN_60: 60 }
const symbols: Record<Comparator, string> = { GREATER: '>', LESSER: '<' }
export const durations = Object.keys(minutes) as Duration[]
export const comparators = Object.keys(symbols) as Comparator[]

const entryOf = <Value>(table: Record<string, Value>, key: string) =>
  Object.hasOwn(table, key) ? table[key] : undefined

export const metricLabel = (metric: string) => offeredMetrics().find((offer) => offer.metric === metric)?.short ?? ''
export const unitOf = (metric: string) => entryOf(monitoringMetricUnits, metric) ?? ''
export const comparatorLabel = (comparator: Comparator) => ({ GREATER: t('Больше'), LESSER: t('Меньше') })[comparator]
export const durationLabel = (duration: Duration) => t('В течение {0}', [t('{0} минут', [minutes[duration]])])

/** An alert is named after its rule: "CPU-GREATER-80-MIN_5". */
export function getSplitAlertName({ alert_name }: AlertHistoryEntry) {
  const [metric = '', comparator = '', threshold = '', duration = ''] = (alert_name ?? '').split('-')
  const length = entryOf(minutes, duration)
  return {
    metric,
    comparator,
    comparatorSymbol: entryOf(symbols, comparator) ?? '',
    threshold: threshold && measured(threshold),
    units: unitOf(metric),
    duration,
    durationLabel: length ? t('{0} мин.', [length]) : '',
  }
}
