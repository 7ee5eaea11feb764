import { computed } from 'vue'
import { RefusalError } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyBackupClient, type BackupManualCopy, type BackupRestorePoint } from '@/service-definitions/backup.legacy'
import { defineTopicStore } from '@/session/topicStore'
import { uniqueRestorePoints } from './restorePoints'

type Points = Record<'file' | 'mysql', BackupRestorePoint[]>

/** The restore points of the hosting account and its manual copies. */
export const useBackupStore = defineTopicStore('backup', (topic) => {
  const panel = createServiceClient(LegacyBackupClient)

  const points = topic.resource({
    empty: (): Points => ({ file: [], mysql: [] }),
    async read(options): Promise<Points> {
      const { dates } = await panel.getDates(undefined, options)
      return { file: dates?.file ?? points.data.file, mysql: dates?.mysql ?? points.data.mysql }
    },
  })
  const manualCopies = topic.resource({
    empty: (): BackupManualCopy[] => [],
    async read(options) {
      const copies = await panel.getBackupManualList(undefined, options)
      return Array.isArray(copies) ? copies : []
    },
  })

  const createManualCopy = (comment: string) =>
    manualCopies.change(async () => {
      const code = (await panel.getBackupManualCreate({ comment }))?.backup_info?.error_code
      if (code) throw new RefusalError(code)
    })
  const recreateManualCopy = (id: number) => manualCopies.change(() => panel.getBackupManualRecreate({ backup_id: id }))
  async function removeManualCopy(id: number) {
    await manualCopies.change(() => panel.getBackupManualRemove({ backup_id: id }), {
      show: (copies) => copies.filter((copy) => copy.id !== id),
      reload: true, // the next copy may have become the free one
    })
    void points.refresh()
  }

  return {
    points,
    manualCopies,
    backupFilesUnique: computed(() => uniqueRestorePoints(points.data.file)),
    backupDatabasesUnique: computed(() => uniqueRestorePoints(points.data.mysql)),
    /** The newest is last. */
    backupOnDemandList: computed(() => manualCopies.data),
    hasProcessingBackupOnDemand: computed(() => manualCopies.data.some(({ status }) => status !== 'created')),
    fileCopyByUid: (id: number) => points.data.file.find(({ backup_id }) => backup_id === id),
    databaseCopyByUid: (id: number) => points.data.mysql.find(({ backup_id }) => backup_id === id),
    getBackupCopies: () => points.load(),
    getBackupOnDemandList: () => manualCopies.load(),
    createManualCopy,
    recreateManualCopy,
    removeManualCopy,
  }
})
