import { formatPricePerPeriod } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { VpsConfiguration, VpsInfo } from '@/service-definitions/vps.v1'
import { formatNumber } from '@/uikit/text/formatters'

export const gigabytes = (megabytes = 0) => `${formatNumber(megabytes / 1024, { fraction: 1 })}\u00A0${t('ГБ')}`

export const sizesInWords = ({ cpu_count = 0, memory, disk_size }: VpsConfiguration = {}) => ({
  cpu: `${cpu_count} ${t('ядро|ядра|ядер', cpu_count)}`,
  memory: gigabytes(memory),
  disk: gigabytes(disk_size),
})

/** What an archived server costs once it is turned on. In the archive it pays for its disk alone. */
export function fullPriceText({ configuration }: VpsInfo) {
  const price = configuration?.price_day
  return price ? t('После включения конфигурация снова стоит {0}.', [formatPricePerPeriod(price, 'day')]) : ''
}
