import { currentLocale, t } from '@/core/text/i18n'
import type { VpsConfiguration } from '@/service-definitions/vps.v1'
import { formatNumber } from '@/uikit/text/formatters'

export const gigabytes = (megabytes = 0) =>
  `${formatNumber(megabytes / 1024, { fraction: 1, trailingZero: false, locale: currentLocale() })} ${t('ГБ')}`

export const sizesOf = ({ cpu_count = 0, memory, disk_size }: VpsConfiguration = {}) => ({
  cpu: `${cpu_count} ${t('ядро|ядра|ядер', cpu_count)}`,
  memory: gigabytes(memory),
  disk: gigabytes(disk_size),
})
