import { t } from '@/core/text/i18n'
import type { DatabaseRestoreOrder } from '@/service-definitions/cloudBackup.v1'
import { FileErrorCode, type OrderInfo, type Restore } from '@/service-definitions/vps.v1'
import { formatTime, timeOf } from '../../formatTime'

export type RestoreTask = { key: string; title: string } & (
  | { kind: 'files'; order: OrderInfo }
  | { kind: 'snapshot'; order: Restore }
  | { kind: 'database'; order: DatabaseRestoreOrder }
)

export const dated = (name = '', date?: string) => `${name} (${formatTime(date)})`

/** Oldest first. Each source counts its ids by itself. */
export function mergeTasks(orders: {
  files: OrderInfo[]
  snapshots: Restore[]
  mysql: DatabaseRestoreOrder[]
  postgresql: DatabaseRestoreOrder[]
}) {
  const ofDatabases = (engine: 'mysql' | 'postgresql') =>
    orders[engine].map((order): RestoreTask => {
      const title = dated(order.copy_info?.service_name, order.date_create)
      return { kind: 'database', key: `${engine}-${order.id}`, title, order }
    })
  return [
    ...orders.files.map((order): RestoreTask => {
      const title = dated(order.copy_info?.vps_name, order.copy_info?.date)
      return { kind: 'files', key: `files-${order.id}`, title, order }
    }),
    ...orders.snapshots.map((order): RestoreTask => {
      const title = dated(order.snapshot?.description, order.snapshot?.date_create)
      return { kind: 'snapshot', key: `snapshot-${order.id}`, title, order }
    }),
    ...ofDatabases('mysql'),
    ...ofDatabases('postgresql'),
  ].sort((a, b) => timeOf(a.order.date_create) - timeOf(b.order.date_create))
}

export function statusOf({ status }: { status: string }) {
  const looks: Record<string, { text: string; color: string } | undefined> = {
    ERROR: { text: t('Ошибка'), color: 'text-error' },
    PROCESSING: { text: t('Выполняется'), color: 'text-warning' },
    COMPLETED: { text: t('Выполнено'), color: 'text-success' },
    COMPLETED_PARTIALLY: { text: t('Выполнено частично'), color: 'text-warning' },
  }
  return looks[status]
}

export interface FileErrorGroup {
  title: string
  hint?: string
  files: string[]
}

/** The files that could not be written, by cause. */
export function fileErrorGroups(order: OrderInfo): FileErrorGroup[] {
  const errors = Object.entries(order.error_details?.file_error?.error ?? {})
  const filesWith = (...codes: FileErrorCode[]) =>
    errors.filter(([, code]) => codes.includes(code)).map(([path]) => path)
  return [
    {
      title: t('Невозможно записать файл'),
      hint: t(
        'Необходимо проверить возможность записи файла или директории по этому пути: не установлен флаг immutable, на месте файла не находится директория и т.п.',
      ),
      files: filesWith(FileErrorCode.PERMISSION_DENIED, FileErrorCode.FILE_EXISTS),
    },
    { title: t('Закончилось место на диске'), files: filesWith(FileErrorCode.DISK_QUOTA_EXCEEDED) },
    { title: t('Другая ошибка'), files: filesWith(FileErrorCode.INTERNAL_ERROR) },
  ].filter(({ files }) => files.length)
}
