/** What is measured on the machine of a server or a database. */
import type { TimePeriod } from '@/core/constants'
import { t } from '@/core/text/i18n'
import type { StatsSeries } from '@/service-definitions/vps.v1'
import { measured, measuredSize } from '@/uikit/text/figures'
import { trimStatsSeries } from './series'
import type { StatsChart } from './statsChart'

type OnOneAxis<Name extends string> = { date?: string[] } & { [N in Name]?: number[] }

export interface StatsSeriesSet {
  cpu?: StatsSeries
  cpuDetails?: OnOneAxis<'user' | 'system' | 'idle' | 'iowait' | 'irq' | 'softirq'>
  loadAverage?: OnOneAxis<'la1' | 'la5' | 'la15'>
  memory?: StatsSeries
  diskUsage?: StatsSeries
  disk?: { dataRead?: StatsSeries; dataWrite?: StatsSeries }
  network?: { dataRx?: StatsSeries; dataTx?: StatsSeries; dataRxPrivate?: StatsSeries; dataTxPrivate?: StatsSeries }
}

/** Sizes in megabytes; 0 where unknown. */
export interface StatsService {
  id: string
  cpuCount: number
  memorySize: number
  diskSize: number
}

const line = (label: string, pick: (set: StatsSeriesSet) => StatsSeries | undefined) => ({
  label,
  points: (set: StatsSeriesSet, period: TimePeriod) => trimStatsSeries(pick(set), period),
})
const cpuLine = (label: string, name: Exclude<keyof NonNullable<StatsSeriesSet['cpuDetails']>, 'date'>) =>
  line(label, ({ cpuDetails }) => ({ date: cpuDetails?.date, value: cpuDetails?.[name] }))
const loadLine = (minutes: 1 | 5 | 15) =>
  line(t('{0} мин.', [minutes]), ({ loadAverage }) => ({
    date: loadAverage?.date,
    value: loadAverage?.[`la${minutes}`],
  }))

const inUnit = (unit?: string) => ({ value: (value: number) => measured(value, unit) })
const megabytes = {
  value: (size: number) => measuredSize(size, { fromUnit: 'MB' }),
  tick: (size: number) => measured(size / 1024, t('ГБ'), { fraction: 1 }),
  step: 512,
}

/** In the order of the statistics page, each by the fragment that leads to it. */
export function machineCharts({ cpuCount, memorySize, diskSize }: StatsService, group: string) {
  return {
    cpu: {
      title: 'CPU',
      lines: [line(t('Нагрузка'), ({ cpu }) => cpu)],
      ...inUnit('%'),
      max: cpuCount * 100,
      group: { name: group, weight: -10 },
    },
    'cpu-details': {
      title: t('Процессорное время'),
      lines: [
        cpuLine('User', 'user'),
        cpuLine('System', 'system'),
        cpuLine('Idle', 'idle'),
        cpuLine('Wait', 'iowait'),
        cpuLine('IRQ', 'irq'),
        cpuLine('SoftIRQ', 'softirq'),
      ],
      ...inUnit('%'),
      suggestedMax: 100,
    },
    'load-average': {
      title: 'Load Average',
      lines: [loadLine(1), loadLine(5), loadLine(15)],
      ...inUnit(),
      suggestedMax: cpuCount,
      group: { name: group, weight: 0 },
    },
    memory: {
      title: t('Потребление памяти'),
      lines: [line(t('Занято'), ({ memory }) => memory)],
      ...megabytes,
      max: memorySize,
      group,
    },
    'disk-usage': {
      title: t('Использование диска'),
      lines: [line(t('Занято'), ({ diskUsage }) => diskUsage)],
      ...megabytes,
      max: diskSize,
      group: { name: group, weight: 2 },
    },
    disk: {
      title: t('Чтение и запись'),
      lines: [
        line(t('Чтение с диска'), ({ disk }) => disk?.dataRead),
        line(t('Запись на диск'), ({ disk }) => disk?.dataWrite),
      ],
      ...inUnit(t('МБ/с')),
      group: { name: group, weight: 3 },
    },
    network: {
      title: t('Трафик'),
      lines: [
        line(t('Внешний входящий трафик'), ({ network }) => network?.dataRx),
        line(t('Внешний исходящий трафик'), ({ network }) => network?.dataTx),
        line(t('Внутренний входящий трафик'), ({ network }) => network?.dataRxPrivate),
        line(t('Внутренний исходящий трафик'), ({ network }) => network?.dataTxPrivate),
      ],
      ...inUnit(t('Мбит/с')),
      group: { name: group, weight: 4 },
    },
  } satisfies Record<string, StatsChart<StatsSeriesSet>>
}
