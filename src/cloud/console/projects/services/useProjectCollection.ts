import { onBeforeMount } from 'vue'
import { useGlobalEvents } from '@/core/async/buses'
import { useResource } from '@/core/changes/useResource'
import { GlobalErrorHandler } from '@/core/errors/errorHandler'
import type { Project } from '@/service-definitions/cloud.v1'
import { useEmitter } from '@/shell/emitter'
import { refreshAfterLoad, useCoalescedReload } from '../../pages/useCloudChanges'
import type { EntityKind } from '../../products/cloudProduct'
import { loadEntityKinds } from '../../products/cloudProducts'
import { getVpsIdFromLiveEvent, serverChanges } from '../../products/liveEvents'
import { onProjectChangeInOtherTab } from '../otherTabs'
import { collectProjectServices } from './projectServices'

export type ProjectCollection = ReturnType<typeof useProjectCollection>

const serviceEvents = [
  'cloud.service.status.updated',
  'cloud.service.configuration.changed',
  'cloud.mysql.software.installed',
  'cloud.postgresql.software.installed',
]

/** Tells when a project's services may have changed. */
export function onProjectServicesChange(project: Project, listener: () => unknown) {
  let kinds: EntityKind[] = []
  onBeforeMount(async () => void (kinds = await loadEntityKinds()))

  useGlobalEvents().on((...[name]) => {
    const hasInherited = name === 'cloud.project.remove' && project.is_default
    if (hasInherited || kinds.some(({ busTopic }) => name.startsWith(`${busTopic}.`))) listener()
  })
  if (project.is_default) onProjectChangeInOtherTab(listener)
  useEmitter().on((event) => {
    const isOfServer = serverChanges.includes(event.name) && getVpsIdFromLiveEvent(event)
    if (isOfServer || serviceEvents.includes(event.name) || kinds.some((kind) => kind.changeOf(event))) listener()
  })
}

/** The figures of one project, kept current. A failure is told by `ProjectFigures`, not by a toast for each card. */
export function useProjectCollection(project: Project) {
  const collection = useResource({
    waits: true,
    empty: (): Awaited<ReturnType<typeof collectProjectServices>> => ({ groups: [], total: 0, priceDay: 0 }),
    read: (options) => collectProjectServices(project.id, options),
  })
  onBeforeMount(() => collection.load().catch(GlobalErrorHandler.handleIfThrowable))
  onProjectServicesChange(
    project,
    useCoalescedReload(() => refreshAfterLoad(collection)),
  )
  return collection
}
