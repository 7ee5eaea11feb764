/** The copies that the provider makes of managed databases. Both engines answer alike. */
import type { RestoreOrderStatus } from './cloudRecords'
import { defineService, get, post, type Refusal } from './defineService'

export interface DatabaseCopy {
  id: string
  date: string
  service_name?: string
}
export interface DatabaseRestoreOrder {
  id: string
  service_id: string
  copy_info?: DatabaseCopy
  status: RestoreOrderStatus
  date_create: string
  date_complete?: string
}
export type RestoreDatabaseCode = '_' | 'INVALID_STATE' | 'SERVICE_DISABLED' | 'INSUFFICIENT_CONFIGURATION'

/* @__NO_SIDE_EFFECTS__ */
const methodsOf = (engine: 'mysql' | 'postgresql') => ({
  /** Filtered by `service_uuid`. */
  getList: get<{ filter?: string }, { copy?: DatabaseCopy[] }>(`/v1/cloud/${engine}/backup`),
  restore: post<{ copy_id: string }, { error?: Refusal<RestoreDatabaseCode> }>(`/v1/cloud/${engine}/backup/{copy_id}`),
  getOrders: get<{ limit?: number }, { order?: DatabaseRestoreOrder[] }>(`/v1/cloud/${engine}/backup/orders`),
})

export class MysqlBackupServiceHttpClient extends defineService(
  'zorun.cloud.v1.mysqlBackup.MysqlBackupServiceHttpClient',
  methodsOf('mysql'),
) {}

export class PostgresqlBackupServiceHttpClient extends defineService(
  'zorun.cloud.v1.postgresqlBackup.PostgresqlBackupServiceHttpClient',
  methodsOf('postgresql'),
) {}
