import { computedAsync } from '@vueuse/core'
import { isCloudPageOpen } from '@/cloud/console'
import type { BackupCopy } from '@/service-definitions/vps.v1'

export const copyPath = ({ vps_id, id }: Pick<BackupCopy, 'vps_id' | 'id'>) =>
  `/cloud/backup/${encodeURIComponent(vps_id)}/${encodeURIComponent(id)}`

/** The files of a copy are a page that the deployment has to open. */
export const useCanBrowseCopies = () => computedAsync(() => isCloudPageOpen(copyPath({ vps_id: '0', id: '0' })), false)
