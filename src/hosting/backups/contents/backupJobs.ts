/** Orders restores and exports. The back end runs them and tells their end by e-mail. */
import { createNamedError } from '@/core/errors/errors'
import { RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { ALREADY_RESTORING, LegacyBackupClient, type BackupExportMode } from '@/service-definitions/backup.legacy'
import { toBackupId } from '../restorePoints'
import type { BackupSelection } from './rows'

const panel = () => createServiceClient(LegacyBackupClient)

export const isEmptySelection = ({ files, databases }: BackupSelection) => !files?.length && !databases?.length

export const toOrder = ({ files = [], databases = [] }: BackupSelection) =>
  databases.length
    ? { backup_id: toBackupId(databases[0]?.backup_id), bases: databases.map(({ name }) => name) }
    : { backup_id: toBackupId(files[0]?.backup_id), paths: files.map(({ fullPath }) => fullPath) }

export async function restoreSelection(selection: BackupSelection) {
  const order = toOrder(selection)
  const reply = await (order.bases ? panel().restoreBackupBase(order) : panel().restoreBackupFile(order))
  if (reply?.status !== false) return
  if (reply.code !== ALREADY_RESTORING) throw new RefusalError(reply.code)
  const message = order.bases
    ? t(
        'Выбранные базы данных в данный момент уже находятся в задании по восстановлению. <br/>Дождитесь его завершения и повторите попытку',
      )
    : t(
        'Выбранные файлы(каталоги) в данный момент уже находятся в задании по восстановлению.<br/> Дождитесь его завершения и повторите попытку',
      )
  throw createNamedError({ name: 'BackupRestoreError', code: reply.code, message, trustedHtml: true })
}

export function exportSelection(selection: BackupSelection, inline_param: BackupExportMode) {
  const order = { ...toOrder(selection), inline_param }
  return order.bases ? panel().dumpBackupBase(order) : panel().dumpBackupFile(order)
}
