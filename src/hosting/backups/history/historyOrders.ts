import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import { LegacyBackupClient, type BackupJob } from '@/service-definitions/backup.legacy'
import type { RequestOptions } from '@/service-definitions/request'

export async function readHistory(options: RequestOptions) {
  const reply = await createServiceClient(LegacyBackupClient).getBackupHistory(undefined, options)
  return Array.isArray(reply) ? reply : []
}

/** A delayed job may wait for hours: nobody polls for that. */
export const isRunning = ({ status }: BackupJob) => status === 'pending' || status === 'dump_complete'

const isAboutFiles = ({ type }: BackupJob) => type === 'download_file' || type === 'restore_file'
const isAboutDatabases = ({ type }: BackupJob) => type === 'download_mysql' || type === 'restore_mysql'

function kindOf(job: BackupJob) {
  const subject = isAboutFiles(job) ? t('Файлы') : isAboutDatabases(job) ? 'MySQL' : ''
  const operations = { restore: t(' (восстановление)'), download: t(' (сохранение)') }
  return subject + (job.is_inline ? t(' (загрузка)') : (operations[job.operation] ?? ''))
}

const pretty = (date?: string) => formatDate(date, 'dd.MM.yyyy HH:mm')

export const toHistoryOrder = (job: BackupJob) => ({
  ...job,
  isAboutDatabases: isAboutDatabases(job),
  typePretty: kindOf(job),
  downloadLink: job.download_link ? `/backup/download/${encodeURIComponent(job.download_link)}` : undefined,
  dateCreatePretty: pretty(job.date_create),
  dateRestorePretty: pretty(job.date_restore),
  dateFinishPretty: pretty(job.date_finish),
})
export type BackupHistoryOrder = ReturnType<typeof toHistoryOrder>
