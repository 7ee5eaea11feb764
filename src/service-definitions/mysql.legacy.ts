/** What the older panel still does for the MySQL databases of the hosting account. */
import { asRead, confidential, defineService, panel, repeatable, type Empty } from './defineService'

/** A time such as "2026-03-10 14:00:00", at +03:00, and the value then. */
export type MysqlPoint = [time: string, value: number]

/** Times are in seconds. */
export type MysqlLoadFigures = Partial<
  Record<
    | 'cpu_time'
    | 'total_connections'
    | 'connected_time'
    | 'busy_time'
    | 'select_commands'
    | 'update_commands'
    | 'other_commands'
    | 'denied_connections'
    | 'lost_connections'
    | 'concurrent_connections'
    | 'rows_fetched'
    | 'rows_updated'
    | 'table_rows_read'
    | 'commit_transactions'
    | 'rollback_transactions'
    | 'access_denied'
    | 'empty_queries',
    number
  >
>
/** An empty list stands for "none". */
export type MysqlLoadTotal = MysqlLoadFigures | []

/** Sizes are in bytes. */
export interface OversizeEntry {
  name: string
  size: number
  /**
   * Optional, so an entry may give the size of a database without the breakdown by table.
   */
  tables?: { name: string; size: number }[]
}

/**
 * The older panel calls the database `dbname`, where the v1 client calls it `name`. Calls that
 * need more intersect this type with their own fields.
 */
type Named = { dbname: string }
/**
 * `panel` takes the plain options, hence `.defaults`; the helpers for v1 paths are given `asRead`
 * itself.
 */
const read = asRead.defaults

/**
 * Changing calls pass no read options, as a kept or shared answer would be wrong for them. In
 * `getLocalAccessPassword` the order of the two spreads matters: `confidential` comes last, so its
 * settings win wherever both define the same key.
 */
export class LegacyMysqlClient extends defineService('legacy.LegacyMysqlClient', {
  dropDb: panel<Named, object>('mysql', 'drop_db'),
  getHoursDbStatistics: panel<Named, { total_day?: MysqlLoadTotal; hours?: MysqlPoint[] }>(
    'mysql',
    'get_hours_db_statistics',
    read,
  ),
  getDaysDbStatistics: panel<Named, { total_month?: MysqlLoadTotal; days?: MysqlPoint[] }>(
    'mysql',
    'get_days_db_statistics',
    read,
  ),
  /** In kilobytes. */
  getSizeDbStatistics: panel<Named, { size_days?: MysqlPoint[] }>('mysql', 'get_size_db_statistics', read),
  dropAccess: panel<Named & { access: string }, object>('mysql', 'drop_access'),
  getLocalAccessPassword: panel<Named, { password?: string }>('mysql', 'get_local_access_password', {
    ...read,
    ...confidential.defaults,
  }),
  allowPasswordDecrypt: panel<Named & { password: string }, object>('mysql', 'allow_password_decrypt'),
  changeComment: panel<Named & { comment: string }, object>('mysql', 'change_comment', repeatable.defaults),
  getOversizeInfo: panel<Empty, OversizeEntry[]>('mysql', 'get_oversize_info', read),
}) {}
