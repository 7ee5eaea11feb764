import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import type { Scan, ScanMode } from '@/service-definitions/microserviceProtected.v1'

export const scanModes = (): { value: ScanMode; title: string }[] => [
  { value: 'EXPRESS', title: t('Экспресс') },
  { value: 'EXPERT', title: t('Эксперт') },
  { value: 'PARANOIAC', title: t('Параноидальный') },
]

export const modeText = ({ mode }: Scan) => scanModes().find(({ value }) => value === mode)?.title ?? ''
export const endDateText = ({ end_date }: Scan) => formatDate(end_date, 'dd.MM.yyyy HH:mm')
export const isInProgress = (scan?: Scan) => scan?.status === 'IN_PROGRESS'

/** A scan that has not come to its end has not shown a site to be clean. */
export function verdictOf(scan: Scan, virusText = t('Возможно наличие вирусов')) {
  if (scan.has_virus) return { text: virusText, color: 'text-warning' }
  if (isInProgress(scan)) return { text: t('Идёт проверка...'), color: 'text-warning' }
  if (scan.status === 'ERROR') return { text: t('Проверка завершилась с ошибкой'), color: 'text-error' }
  return { text: t('Вирусов не обнаружено'), color: 'text-success', isClean: true }
}
