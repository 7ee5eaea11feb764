import { computed, reactive, ref } from 'vue'
import { GoalTracker } from '@/shell/statistics/metrics'
import { DomainExpireStatus } from '../../domainModel'
import { useDomainStore } from '../../domainStore'
import type { AdministratorGroup } from '../../persons/administrators'
import { isEditable } from '../record/record'

/** The domains that are edited together. They must have one administrator: that of the first. */
export function useSelection(groups: () => AdministratorGroup[]) {
  const store = useDomainStore()
  const fqdns = ref<string[]>([])

  const eligible = computed(() => {
    const anchor = groups().find(({ personControlList }) =>
      personControlList.some(({ fqdn }) => fqdn === fqdns.value[0]),
    )
    return (anchor?.personControlList ?? [])
      .filter(isEditable)
      .filter(({ id = 0 }) => store.getDomainById(id)?.expire_status !== DomainExpireStatus.Expired)
      .map(({ fqdn }) => fqdn)
  })
  const isAll = computed(() => fqdns.value.length === eligible.value.length && eligible.value.every(has))

  const has = (fqdn: string) => fqdns.value.includes(fqdn)
  /** What is ticked can always be unticked. */
  const isDisabled = (fqdn: string) => fqdns.value.length > 0 && !has(fqdn) && !eligible.value.includes(fqdn)
  const clear = () => void (fqdns.value = [])

  function toggle(fqdn: string) {
    GoalTracker.reachGoal('domains-administrator-choose-domain')
    fqdns.value = has(fqdn) ? fqdns.value.filter((other) => other !== fqdn) : [...fqdns.value, fqdn]
  }
  const toggleAll = () => void (fqdns.value = isAll.value ? [] : eligible.value)

  return reactive({ fqdns, isAll, has, isDisabled, clear, toggle, toggleAll })
}
export type Selection = ReturnType<typeof useSelection>
