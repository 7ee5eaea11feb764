import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { IndexSchedule, SphinxIndex } from '@/service-definitions/microserviceProtected.v1'
import { measured } from '@/uikit/text/figures'

export const IndexStatus = {
  Unknown: 'UNKNOWN',
  Indexing: 'INDEXING',
  Indexed: 'INDEXED',
  Failed: 'FAILED',
  OOM: 'OOM',
} as const

export function getIndexStatusText(status: string) {
  const texts = new Map<string, string>([
    [IndexStatus.Indexing, t('Обрабатывается')],
    [IndexStatus.Indexed, t('Выполнено')],
    [IndexStatus.Failed, t('Ошибка')],
    [IndexStatus.OOM, t('Превышен лимит')],
    [IndexStatus.Unknown, t('Не обработан')],
  ])
  return texts.get(status) ?? '-'
}

const sumIndexFileSizes = (size: Record<string, number>) => Object.values(size).reduce((sum, own) => sum + own, 0)

export const toSchedule = (given?: IndexSchedule): Required<IndexSchedule> => ({
  enabled: Boolean(given?.enabled),
  minute: given?.minute ?? '',
  hour: given?.hour ?? '',
  day_of_month: given?.day_of_month ?? '',
  month: given?.month ?? '',
  day_of_week: given?.day_of_week ?? '',
})

export type SphinxIndexItem = ReturnType<typeof toSphinxIndexItem>

export function toSphinxIndexItem(index: SphinxIndex) {
  const size = Object.fromEntries(Object.entries(index.file_size ?? {}).map(([file, own]) => [file, Number(own) || 0]))
  const status: string = index.status ?? ''
  return {
    name: index.name ?? '',
    lastUpdate: formatDate(index.last_update, 'dd.MM.yy HH:mm'),
    status,
    prettyStatus: getIndexStatusText(status),
    size,
    summarySize: measured(sumIndexFileSizes(size), t('МБ'), { fraction: 6 }),
    hasSource: Boolean(index.has_source),
    configData: index.config_data ?? '',
    schedule: toSchedule(index.schedule),
    indexingStdout: index.indexing_output ?? '',
    isDistributed: Boolean(index.distributed),
  }
}
