import { wholeGigabytes } from '@/cloud/console'
import { t } from '@/core/text/i18n'
import type { Resources } from './engines'

/** Each with its caption. An offer rounds to the nearest gigabyte, what a service has is rounded up. */
export function figuresOf({ cpuCount, memorySize, diskSize }: Resources, round = Math.ceil) {
  const cores = `${cpuCount}\u00A0${t('Ядро|Ядра|Ядер', cpuCount)}`
  return [
    { value: cores, caption: 'CPU', goal: 'cloud-database-configuration-cpu-cores' },
    {
      value: wholeGigabytes(memorySize, round),
      caption: t('Память'),
      goal: 'cloud-database-configuration-memory-total',
    },
    { value: wholeGigabytes(diskSize, round), caption: 'NVMe', goal: 'cloud-database-configuration-disk-quota' },
  ]
}
