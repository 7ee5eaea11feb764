import { fillStatsGaps, type StatsChart } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { LbStatistic } from '@/service-definitions/lb.v1'
import { formatCount } from '@/uikit/text/formatters'
import { formatSize } from '@/uikit/text/sizes'

type Chart = StatsChart<LbStatistic>

const line = (label: string, name: keyof LbStatistic): Chart['lines'][number] => ({
  label,
  points(reply, period) {
    const points = reply[name] ?? []
    const date = points.map(({ timestamp = '' }) => timestamp)
    return fillStatsGaps({ date, value: points.map(({ value }) => Number(value) || 0) }, period)
  },
})

const common = {
  group: 'lb-statistics',
  axisWidth: 50,
  timeLabels: () => 7,
  wide: { aspectRatio: 2.6, dateFormat: 'dd.MM.yy' },
}
const counted = {
  ...common,
  isCount: true,
  value: (count: number) => `${formatCount(count)} ${t('шт')}`,
  tick: formatCount,
}

/** A balancer's charts, by the address fragments that lead to them. */
export const balancerCharts = (): Record<string, { chart: Chart; info: string; heading?: string }> => ({
  traffic: {
    info: t('Объём данных, переданных через балансировщик за выбранный период.'),
    chart: {
      ...common,
      title: t('Расход трафика'),
      lines: [line(t('Входящий трафик (RX)'), 'traffic_rx'), line(t('Исходящий трафик (TX)'), 'traffic_tx')],
      isBytes: true,
      value: (bytes) => formatSize(bytes),
      tick: (bytes) => formatSize(bytes, { fraction: 0 }),
    },
  },
  requests: {
    info: t('Число запросов, которые балансировщик направил на целевые группы за выбранный период.'),
    chart: { ...counted, title: t('Количество запросов'), lines: [line(t('Запросы'), 'requests')] },
  },
  connections: {
    heading: t('Количество сессий'),
    info: t('Число одновременных сессий в балансировщике за выбранный период.'),
    chart: { ...counted, title: t('Количество подключений'), lines: [line(t('Подключения'), 'connections')] },
  },
})
