import { processorName, wholeGigabytes } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { VpsConfiguration } from '@/service-definitions/vps.v1'
import { sizesOf } from '../../configurations/matching'

/** Cores, memory and disk, each with its caption. */
export function figuresOf(configuration?: VpsConfiguration) {
  const { cpu_count, memory, disk_size } = sizesOf(configuration)
  return [
    [`${cpu_count}\u00A0${t('Ядро|Ядра|Ядер', cpu_count)}`, processorName(configuration?.group)],
    [wholeGigabytes(memory, Math.ceil), t('Память')],
    [wholeGigabytes(disk_size, Math.ceil), 'NVMe'],
  ]
}
