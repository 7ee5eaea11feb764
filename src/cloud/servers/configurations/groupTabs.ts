import { t } from '@/core/text/i18n'
import { VpsConfigurationGroup } from './configurations'
import { useVpsStore } from '../vpsStore'

const { Standard, HiCPU, CustomStandard } = VpsConfigurationGroup

/** For `ChoiceToggle`: the groups that have something on offer, and last the sliders. */
export function groupTabs(offeredIn: (group: string) => unknown[], hasSliders: boolean) {
  const titles: Record<string, string> = { [Standard]: t('Фиксированная'), [HiCPU]: 'High-Freq 5+ GHz' }
  const fixed = useVpsStore()
    .configurationGroups.filter(({ group }) => offeredIn(group).length)
    .map(({ group, name }) => ({ value: group, title: titles[group] ?? name }))
  return hasSliders ? [...fixed, { value: CustomStandard, title: t('Произвольная') }] : fixed
}
