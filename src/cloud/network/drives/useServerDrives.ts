import { computed, reactive, watch } from 'vue'
import { cloudServiceEvents, refreshAfterLoad, useCloudChanges, useCoalescedReload } from '@/cloud/console'
import { useResource } from '@/core/changes/useResource'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { CloudServiceHttpClient, type Service } from '@/service-definitions/cloud.v1'
import type { ListSort } from '@/uikit/lists/useList'
import { isAttachedTo } from './driveRequests'
import { withMountStatus } from './driveRules'

const statusIn = (drives: Service[], id: string) =>
  drives.find((drive) => drive.id === id)?.network_drive?.mounted_resource?.mount_status

/** The drives of one server and those that it could take, kept true by the bus and the live events. */
export function useServerDrives(serverId: string) {
  const cloud = createServiceClient(CloudServiceHttpClient)
  const drives = useResource({
    waits: true,
    empty: () => ({ attached: [] as Service[], free: [] as Service[] }),
    keepsDataBetweenKeys: true,
    async read(options, sort: string) {
      const [attached, free] = await Promise.all([
        cloud.getList({ filter: isAttachedTo(serverId), sort }, options),
        cloud.getList({ filter: equals('network_drive.is_mounted', false) }, options),
      ])
      // A drive that is just being detached may be in both replies.
      const isAttached = ({ id }: Service) => attached.service?.some((drive) => drive.id === id)
      return { attached: attached.service ?? [], free: free.service?.filter((drive) => !isAttached(drive)) ?? [] }
    },
  })

  const choices = reactive<{ sort?: ListSort }>({})
  const load = () => drives.load(choices.sort ? `${choices.sort.key} ${choices.sort.order}` : '')
  watch(() => choices.sort, load, { immediate: true })
  const reload = useCoalescedReload(() => refreshAfterLoad(drives))
  useCloudChanges(cloudServiceEvents, reload)

  /** Drives that were detached on this page. For a while the back end may still call them attached. */
  const leaving = reactive(new Set<string>())
  watch(
    () => drives.data.attached,
    (now, before) => {
      for (const id of leaving) {
        const hasReturned = statusIn(before, id) === 'UNMOUNTING' && statusIn(now, id) === 'MOUNTED'
        if (!statusIn(now, id) || hasReturned) leaving.delete(id)
      }
    },
  )

  return {
    drives,
    choices,
    load,
    reload,
    attached: computed(() =>
      drives.data.attached.map((drive) => (leaving.has(drive.id) ? withMountStatus(drive, 'UNMOUNTING') : drive)),
    ),
    /** Also those that can't be attached now: they are paid for all the same. */
    free: computed(() => drives.data.free.filter((drive) => drive.network_drive)),
    markLeaving: (id: string) => void (statusIn(drives.data.attached, id) && leaving.add(id)),
  }
}
