import { t } from '@/core/text/i18n'
import { formatNumber } from '@/uikit/text/formatters'

export const formatChannel = (megabits = 0) =>
  megabits < 1000
    ? `${megabits} ${t('Мб/сек.')}`
    : `${formatNumber(megabits / 1000, { fraction: 1, normalizeZeros: true })} ${t('Гбит/сек.')}`

export const wholeGigabytes = (megabytes = 0, round = Math.round) => `${round(megabytes / 1024)}\u00A0${t('ГБ')}`

export const processorName = (group?: string) => (group === 'high_cpu' ? 'CPU 5.1 GHz' : 'CPU 3-3.3 GHz')
