/** What lives inside a managed database service, and what is measured on it. The service itself is one of `cloud.v1`. */
import type {
  DatabaseConfig,
  DatabaseParams,
  MysqlAccess,
  MysqlDb,
  MysqlPasswordCode,
  PgDb,
  PgPasswordCode,
  PgRemoteAccessState,
  PgRole,
} from './cloudDatabaseRecords'
import type { StatisticPeriod } from './cloudRecords'
import {
  confidential,
  defineService,
  del,
  get,
  patch,
  post,
  put,
  repeatable,
  unrepeatable,
  type Refusal,
} from './defineService'
import type { OnOneAxis, Series } from './vps.v1'

export type * from './cloudDatabaseRecords'

export type DatabaseEngine = 'mysql' | 'postgresql'

type Refused<Code extends string = never> = { error?: Refusal<'_' | 'INVALID_STATE' | 'SERVICE_DISABLED' | Code> }
type OfService = { service_id: string }
type OfDb = OfService & { db_name: string }
type NewDbCode = 'INVALID_DB_NAME' | 'DB_ALREADY_EXISTS' | 'INVALID_DESCRIPTION'

/* @__NO_SIDE_EFFECTS__ */
const commonMethods = <Db>(engine: DatabaseEngine) => ({
  getConfig: get<OfService, { config?: DatabaseConfig }>(`/v1/cloud/${engine}/{service_id}/config`),
  /** Takes all parameters, and restarts the service. */
  setConfig: put<OfService & { param: DatabaseParams }, { config?: DatabaseConfig } & Refused<'INVALID_CONFIG_PARAMS'>>(
    `/v1/cloud/${engine}/{service_id}/config`,
    unrepeatable,
  ),
  /** MySQL's holds the passwords. */
  getDbList: get<OfService, { db?: Db[] }>(`/v1/cloud/${engine}/{service_id}/db`, confidential),
  updateDb: patch<OfDb & { description: string }, { db?: Db; error?: Refusal<'_' | 'INVALID_DESCRIPTION'> }>(
    `/v1/cloud/${engine}/{service_id}/db/{db_name}`,
    repeatable,
  ),
  removeDb: del<OfDb, Refused>(`/v1/cloud/${engine}/{service_id}/db/{db_name}`),
})

type Password = { password: string; save_pma_password: boolean }
export type NewMysqlDb = OfDb & Password & { description: string }
export type OfAccess = OfDb & { host: string }
export type AccessPassword = OfAccess & Password

export class MysqlServiceHttpClient extends defineService('zorun.cloud.v1.mysql.MysqlServiceHttpClient', {
  ...commonMethods<MysqlDb>('mysql'),
  createDb: post<NewMysqlDb, { db?: MysqlDb } & Refused<NewDbCode | MysqlPasswordCode>>(
    '/v1/cloud/mysql/{service_id}/db',
  ),
  createAccess: post<
    AccessPassword,
    { access?: MysqlAccess } & Refused<'INVALID_ACCESS_HOST' | 'ACCESS_ALREADY_EXISTS' | MysqlPasswordCode>
  >('/v1/cloud/mysql/{service_id}/db/{db_name}/access'),
  removeAccess: del<OfAccess, Refused>('/v1/cloud/mysql/{service_id}/db/{db_name}/access/{host}'),
  changeAccessPassword: patch<AccessPassword, { access?: MysqlAccess } & Refused<MysqlPasswordCode>>(
    '/v1/cloud/mysql/{service_id}/db/{db_name}/access/{host}',
    repeatable,
  ),
}) {}

export type NewPgDb = OfDb & { owner_name: string; description: string }
export type OfRole = OfService & { role_name: string }
export type WholeRole = OfRole & { password: string; parent_role: string[] }
type RoleCode = PgPasswordCode | 'INVALID_PARENT_ROLE_LIST'
type SubnetCode =
  | 'INVALID_SUBNET_ADDRESS'
  | 'IP_IS_IN_EXISTED_SUBNET'
  | 'SUBNET_IS_IN_EXISTED_SUBNET'
  | 'SUBNET_IS_PRIVATE'

export class PostgresqlServiceHttpClient extends defineService(
  'zorun.cloud.v1.postgresql.PostgresqlServiceHttpClient',
  {
    ...commonMethods<PgDb>('postgresql'),
    createDb: post<NewPgDb, { db?: PgDb } & Refused<NewDbCode | 'DB_NAME_IS_RESERVED'>>(
      '/v1/cloud/postgresql/{service_id}/db',
    ),
    getRoleList: get<OfService, { role?: PgRole[] }>('/v1/cloud/postgresql/{service_id}/role', confidential),
    createRole: post<
      WholeRole,
      { role?: PgRole } & Refused<RoleCode | 'INVALID_ROLE_NAME' | 'ROLE_ALREADY_EXISTS' | 'ROLE_NAME_IS_RESERVED'>
    >('/v1/cloud/postgresql/{service_id}/role'),
    updateRole: patch<WholeRole, Refused<RoleCode>>('/v1/cloud/postgresql/{service_id}/role/{role_name}', repeatable),
    removeRole: del<OfRole, { success?: boolean } & Refused<'ROLE_IS_DB_OWNER' | 'ROLE_IS_PREDEFINED'>>(
      '/v1/cloud/postgresql/{service_id}/role/{role_name}',
    ),
    getRemoteAccess: get<OfService, { state?: PgRemoteAccessState }>('/v1/cloud/postgresql/{service_id}/remote-access'),
    /** Takes the whole new list. */
    updateRemoteAccess: put<
      OfService & { subnet_address: string[] },
      { state?: PgRemoteAccessState } & Refused<SubnetCode>
    >('/v1/cloud/postgresql/{service_id}/remote-access'),
  },
) {}

/* @__NO_SIDE_EFFECTS__ */
function statisticMethods(engine: DatabaseEngine) {
  const measure = <Reply>(name: string) =>
    get<OfService & { period: StatisticPeriod }, Reply>(`/v1/cloud/${engine}/{service_id}/statistic/${name}`)
  return {
    getCpu: measure<Series<'cpu'>>('cpu'),
    getMemory: measure<Series<'memory'>>('memory'),
    getDisk: measure<Series<'data_read' | 'data_write'>>('disk'),
    getDiskUsage: measure<Series<'disk_usage'>>('disk-usage'),
    getNetwork: measure<Series<'data_rx' | 'data_tx' | 'data_rx_private' | 'data_tx_private'>>('network'),
    getLoadAverage: measure<OnOneAxis<'la1' | 'la5' | 'la15'>>('load-average'),
    getCpuDetails: measure<OnOneAxis<'user' | 'system' | 'idle' | 'iowait' | 'irq' | 'softirq'>>('cpu-details'),
  }
}

export class MysqlStatisticServiceHttpClient extends defineService(
  'zorun.cloud.v1.mysqlStatistic.MysqlStatisticServiceHttpClient',
  statisticMethods('mysql'),
) {}

export class PostgresqlStatisticServiceHttpClient extends defineService(
  'zorun.cloud.v1.postgresqlStatistic.PostgresqlStatisticServiceHttpClient',
  statisticMethods('postgresql'),
) {}
