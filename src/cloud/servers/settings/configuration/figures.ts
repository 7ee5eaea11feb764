import { processorName } from '@/cloud/console'
import { sizesOf } from '@/cloud/provisioning'
import { t } from '@/core/text/i18n'
import type { VpsConfiguration } from '@/service-definitions/vps.v1'

const gigabytes = (megabytes: number) => `${Math.ceil(megabytes / 1024)}\u00A0${t('ГБ')}`

/** Cores, memory and disk, each with its caption. */
export function figuresOf(configuration?: VpsConfiguration) {
  const { cpu_count, memory, disk_size } = sizesOf(configuration)
  return [
    [`${cpu_count}\u00A0${t('Ядро|Ядра|Ядер', cpu_count)}`, processorName(configuration?.group)],
    [gigabytes(memory), t('Память')],
    [gigabytes(disk_size), 'NVMe'],
  ]
}
