/** Orders restores and exports. The back end runs them and tells their end by e-mail. */
import { createOnce } from '@/core/changes/createOnce'
import { createNamedError } from '@/core/errors/errors'
import { isNo, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import {
  ALREADY_RESTORING,
  LegacyBackupClient,
  type BackupExportMode,
  type BackupJob,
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

/** For a dialog that orders a job. Sent twice, it would overwrite the customer's files or fill the disk twice. */
export function useBackupOrder(selection: BackupSelection) {
  const orderOnce = <Request extends Order>(
    operation: BackupJob['operation'],
    send: (order: Request) => Promise<unknown>,
  ) =>
    createOnce({
      order: ({ bases, paths }) => `${operation} ${bases ?? paths}`,
      create: (order: Request): Promise<Pick<BackupJob, 'id'>> => send(order).then(() => ({ id: 0 })),
      async find(order) {
        const date = pointOf(order)?.date
        return (await readHistory(freshReadOptions())).filter(
          (job) =>
            job.operation === operation &&
            (!date || !job.date_restore || toHistoryOrder(job).dateRestorePretty === date) &&
            (order.bases ?? order.paths).every((target) => job.target_list?.includes(target)),
        )
      },
    })

  const restore = orderOnce('restore', async (order: Order) => {
    const reply = await (order.bases ? panel().restoreBackupBase(order) : panel().restoreBackupFile(order))
    if (isNo(reply?.status)) throw restoreRefusal(reply?.code, order)
  })
  const save = orderOnce('download', (order: Order & { inline_param: BackupExportMode }) =>
    order.bases ? panel().dumpBackupBase(order) : panel().dumpBackupFile(order),
  )

  return {
    orderRestore: () => restore(toOrder(selection)),
    orderExport: (inline_param: BackupExportMode) => save({ ...toOrder(selection), inline_param }),
  }
}
