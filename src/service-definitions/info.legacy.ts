/** The load of the hosting account and facts about its server. Load is measured in CP, which stands for processor time. */
import { asRead, defineService, panel, type Empty } from './defineService'

/** Pairs of a time ("yyyy-MM-dd", perhaps with " HH:mm:ss"; always Moscow time) and a value. */
export type LoadSeries = [time: string, value: number][]

export interface LegacyServerInfo {
  server_name?: string
  server_cpu_name?: string
  /** MB */
  server_memory?: number
  server_apache_version?: string
  server_mysql_version?: string
  server_nginx_version?: string
  server_perl_version?: string
  server_python_version?: string
  /** Seconds. */
  uptime?: { total?: number }
  /** Kilobytes. */
  meminfo?: { MemFree?: number }
  loadavg?: { la5?: number }
}

export interface LoadGraph {
  graph?: {
    /** Of all sites, and of all databases. */
    cp?: { days?: LoadSeries }
    mysql?: { days?: LoadSeries }
    /** The size of all databases in kilobytes. */
    base?: LoadSeries
    /** Disk space in MB. */
    quote?: { hours?: LoadSeries }
    /** The server's load average. */
    averload?: LoadSeries
  }
}

/** A site, or a database whose `id` is its name. */
export interface LoadStatRecord {
  id: number | string
  name: string
  path?: string
  /** The average of the last month. */
  cp?: number
}

export interface DetailedLoadStats {
  days?: LoadSeries
  /** Of several days. */
  hours?: LoadSeries
}

/** "yyyy-MM-dd" */
type Day = { date: string }

export class LegacyInfoClient extends defineService('legacy.LegacyInfoClient', {
  getSiteList: panel<Empty, LoadStatRecord[]>('info', 'get_site_list'),
  getMysqlDbList: panel<Empty, LoadStatRecord[]>('info', 'get_mysql_db_list'),
  getServerInfo: panel<Empty, LegacyServerInfo | undefined>('info', 'get_server_info', asRead.defaults),
  getGraph: panel<Empty, LoadGraph | undefined>('info', 'get_graph'),
  getSiteStats: panel<{ site_id: string }, DetailedLoadStats>('info', 'get_site_stats'),
  getMysqlDbStats: panel<{ mysql_db_name: string }, DetailedLoadStats>('info', 'get_mysql_db_stats'),
  getCpDay: panel<Day, LoadSeries>('info', 'get_cp_day'),
  getMysqlCpDay: panel<Day, LoadSeries>('info', 'get_mysql_cp_day'),
  getCpLast24: panel<Empty, LoadSeries>('info', 'get_cp_last24'),
}) {}
