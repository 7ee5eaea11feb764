/** Orders restores and exports. The back end runs them and tells their end by e-mail. */
import { createNamedError } from '@/core/errors/errors'
import { isUnanswered, unlessDone } from '@/core/errors/lostReply'
import { isNo, RefusalError, unlessRefused } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  ALREADY_RESTORING,
  LegacyBackupClient,
  type BackupExportMode,
  type BackupJob,
  type RestoreReply,
} from '@/service-definitions/backup.legacy'
import { useBackupStore } from '../backupStore'
import { readHistory, toHistoryOrder } from '../history/historyOrders'
import { toBackupId } from '../restorePoints'
import type { BackupSelection } from './rows'

const panel = () => createServiceClient(LegacyBackupClient)

export const isEmptySelection = ({ files, databases }: BackupSelection) => !files?.length && !databases?.length

export const toOrder = ({ files = [], databases = [] }: BackupSelection) =>
  databases.length
    ? { backup_id: toBackupId(databases[0]?.backup_id), bases: databases.map(({ name }) => name) }
    : { backup_id: toBackupId(files[0]?.backup_id), paths: files.map(({ fullPath }) => fullPath) }
type Order = ReturnType<typeof toOrder>

export function pointOf({ backup_id, bases }: Order) {
  const { databaseCopyByUid, fileCopyByUid } = useBackupStore()
  return (bases ? databaseCopyByUid : fileCopyByUid)(Number(backup_id))
}

function restoreRefusal(code: string | number | undefined, { bases }: Order) {
  if (code !== ALREADY_RESTORING) return new RefusalError(code)
  const message = bases
    ? t(
        'Выбранные базы данных в данный момент уже находятся в задании по восстановлению. <br/>Дождитесь его завершения и повторите попытку',
      )
    : t(
        'Выбранные файлы(каталоги) в данный момент уже находятся в задании по восстановлению.<br/> Дождитесь его завершения и повторите попытку',
      )
  return createNamedError({ name: 'BackupRestoreError', code, message, trustedHtml: true })
}

/**
 * For a dialog that orders a job. Who is told of a failure orders again, and would overwrite his files or fill his disk
 * twice: where only the reply is lost, a job that was not in the history when the dialog opened tells so.
 */
export function useBackupOrder(selection: BackupSelection) {
  const readJobs = () => readHistory({ ...freshReadOptions(), share: false })
  const earlier = readJobs().catch(() => undefined)

  async function findOrdered(operation: BackupJob['operation'], order: Order) {
    const { bases, paths } = order
    const date = pointOf(order)?.date
    const known = await earlier
    const isNew = (job: BackupJob) => known?.every(({ id }) => id !== job.id)
    const isSame = (job: BackupJob) =>
      job.operation === operation &&
      // A colleague may have ordered the same things of another day.
      (!date || !job.date_restore || toHistoryOrder(job).dateRestorePretty === date) &&
      (bases ?? paths).every((target) => job.target_list?.includes(target))
    return (await readJobs()).some((job) => isNew(job) && isSame(job)) && { status: true as const }
  }

  /** With the reply the look-up may have failed, too: then the next press of the same order looks before it sends. */
  let unsure = ''
  async function orderOnce<Reply>(operation: BackupJob['operation'], order: Order, send: () => Promise<Reply>) {
    const words = JSON.stringify([operation, order])
    const ordered = unsure === words && (await findOrdered(operation, order))
    if (ordered) return ordered
    return send().catch((error: unknown) => {
      unsure = isUnanswered(error) ? words : ''
      return unlessDone(() => findOrdered(operation, order))(error)
    })
  }

  async function orderRestore() {
    const order = toOrder(selection)
    const request = orderOnce('restore', order, () =>
      order.bases ? panel().restoreBackupBase(order) : panel().restoreBackupFile(order),
    )
    await unlessRefused(
      request.then((reply: RestoreReply) => ({ error: isNo(reply?.status) ? reply : undefined })),
      (refused) => restoreRefusal(refused?.code, order),
    )
  }

  async function orderExport(inline_param: BackupExportMode) {
    const order = { ...toOrder(selection), inline_param }
    await orderOnce('download', order, () =>
      order.bases ? panel().dumpBackupBase(order) : panel().dumpBackupFile(order),
    )
  }

  return { orderRestore, orderExport }
}
