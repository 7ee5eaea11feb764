/** No live event tells of projects: the tab that changes one tells the others. */
import { onScopeDispose } from 'vue'
import { useTabStore } from '@/core/storage/tabs'

const name = 'cloud.project.changed'

export const tellTabsOfProjectChange = () => useTabStore().syncEvent({ name })

export const onProjectChangeInOtherTab = (listener: () => unknown) =>
  onScopeDispose(useTabStore().subscribe(name, () => listener()))
