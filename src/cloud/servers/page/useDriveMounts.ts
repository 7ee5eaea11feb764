import { onBeforeMount } from 'vue'
import { cloudServiceEvents, refreshAfterLoad, useCloudChanges, useCoalescedReload } from '@/cloud/console'
import { outcomeOf } from '@/core/changes/outcome'
import { useResource } from '@/core/changes/useResource'
import { unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { NetworkDriveServiceHttpClient, type NetworkDrive } from '@/service-definitions/cloud.v1'
import { showNotification } from '@/uikit/feedback/notifications'

/** The network drives that are mounted on a server. */
export function useDriveMounts(resource_id: string) {
  const mounts = useResource({
    waits: true,
    empty: (): NetworkDrive[] => [],
    async read(options) {
      const service = createServiceClient(NetworkDriveServiceHttpClient)
      const reply = await unlessRefused(service.getMounts({ resource_id }, options))
      return reply?.network_drive_list ?? []
    },
  })

  const loadDriveMounts = () =>
    mounts.load().catch((error: unknown) => {
      if (outcomeOf(error) === 'left') throw error
      showNotification({ type: 'error', message: t('Не удалось загрузить информацию о сетевых дисках') })
    })
  onBeforeMount(loadDriveMounts)
  useCloudChanges(
    cloudServiceEvents,
    useCoalescedReload(() => refreshAfterLoad(mounts)),
  )

  return mounts
}
