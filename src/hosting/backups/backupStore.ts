import { computed } from 'vue'
import { createOnce } from '@/core/changes/createOnce'
import { ifNotFound, unlessRefused } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyBackupClient, type BackupManualCopy, type BackupRestorePoint } from '@/service-definitions/backup.legacy'
import { defineTopicStore } from '@/session/topicStore'
import { isBeingMade, uniqueRestorePoints } from './restorePoints'

type Points = Record<'file' | 'mysql', BackupRestorePoint[]>

/** The older panel may write the numbers as text. */
const withNumbers = (points?: BackupRestorePoint[]) =>
  points?.map((point) => ({ ...point, backup_id: Number(point.backup_id) }))

/** The restore points of the hosting account and its manual copies. */
export const useBackupStore = defineTopicStore('backup', (topic) => {
  const panel = createServiceClient(LegacyBackupClient)

  const points = topic.resource({
    empty: (): Points => ({ file: [], mysql: [] }),
    async read(options): Promise<Points> {
      const { dates } = await panel.getDates(undefined, options)
      return {
        file: withNumbers(dates?.file) ?? points.data.file,
        mysql: withNumbers(dates?.mysql) ?? points.data.mysql,
      }
    },
  })
  const manualCopies = topic.resource({
    empty: (): BackupManualCopy[] => [],
    async read(options) {
      const copies = await panel.getBackupManualList(undefined, options)
      return Array.isArray(copies) ? copies : []
    },
  })

  /** Each costs money every day. One is made at a time, so whichever is new is the one that was ordered. */
  const orderManualCopy = createOnce({
    order: () => 'manual copy',
    async create(comment: string): Promise<Pick<BackupManualCopy, 'id'>> {
      const request = panel.getBackupManualCreate({ comment })
      await unlessRefused(request.then((reply) => ({ error: reply?.backup_info?.error_code })))
      return { id: 0 }
    },
    find: async (comment) => (await manualCopies.readNewest()).filter((copy) => (copy.comment ?? '') === comment),
  })
  function createManualCopy(comment: string) {
    const known = new Set(manualCopies.data.map(({ id }) => id))
    const hasNew = (copies: BackupManualCopy[]) => copies.some(({ id }) => !known.has(id))
    return manualCopies.change(() => orderManualCopy(comment), {
      // Should the reload fail, the stand-in keeps the form shut and the polling going.
      show: (copies) => (hasNew(copies) ? copies : [...copies, { id: 0, status: 'pending', comment }]),
      reload: true,
    })
  }

  /** Overwrites `seen`. If that has happened since, as after a press whose reply was lost, the new copy stays. */
  const recreateManualCopy = (seen: BackupManualCopy) =>
    manualCopies.edit(
      async (newest) => {
        const copy = newest.find(({ id }) => id === seen.id)
        const isMadeAnew = copy && (isBeingMade(copy) || copy.date_backup !== seen.date_backup)
        if (!isMadeAnew) await panel.getBackupManualRecreate({ backup_id: seen.id })
      },
      {
        show: (copies) => copies.map((copy) => (copy.id === seen.id ? { ...copy, status: 'pending' } : copy)),
        reload: true,
      },
    )

  async function removeManualCopy(id: number) {
    await manualCopies.change(() => panel.getBackupManualRemove({ backup_id: id }).catch(ifNotFound()), {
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
    hasProcessingBackupOnDemand: computed(() => manualCopies.data.some(isBeingMade)),
    fileCopyByUid: (id: number) => points.data.file.find(({ backup_id }) => backup_id === id),
    databaseCopyByUid: (id: number) => points.data.mysql.find(({ backup_id }) => backup_id === id),
    getBackupCopies: () => points.load(),
    getBackupOnDemandList: () => manualCopies.load(),
    createManualCopy,
    recreateManualCopy,
    removeManualCopy,
  }
})
