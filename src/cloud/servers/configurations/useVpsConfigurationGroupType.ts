import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { t } from '@/core/text/i18n'
import type { VpsConfiguration } from '@/service-definitions/vps.v1'
import { CUSTOM_CONFIGURATION_ID, isVpsConfigurationArchived, VpsConfigurationGroup } from './configurations'
import { useVpsStore } from '../vpsStore'

/** What kind of configuration it is, in a word. */
export function useVpsConfigurationGroupType(source: MaybeRefOrGetter<VpsConfiguration | undefined>) {
  const vpsStore = useVpsStore()
  const vpsConfigurationGroupType = computed(() => {
    const configuration = toValue(source)
    if (!configuration) return ''
    const { id, group, configurable } = configuration
    const isStandard = group === VpsConfigurationGroup.Standard
    if (id === CUSTOM_CONFIGURATION_ID || (configurable && isStandard)) return t('Произвольная')
    if (isVpsConfigurationArchived(configuration)) return t('Архивная')
    if (isStandard) return t('Фиксированная')
    if (group === VpsConfigurationGroup.HiCPU) return 'High-Freq 5+ GHz'
    return vpsStore.configurationGroups.find((other) => other.group === group)?.name ?? ''
  })
  return { vpsConfigurationGroupType }
}
