/*
 * Typed clients for the services that run beside a hosting account, plus the list that covers them
 * together. Each client class extends what defineService returns for a service name and a table of
 * endpoints, and each endpoint pairs a request type and a response type with a path under one
 * prefix. Two factories build the endpoints that several clients share, so an edit in a factory
 * reaches each client made from it. The types exist for the compiler alone: nothing here checks an
 * answer at run time, and because response fields are optional, callers must deal with absent
 * ones.
 */
import {
  asRead,
  confidential,
  defineService,
  del,
  get,
  names,
  post,
  put,
  unrepeatable,
  type Empty,
  type Refusal,
} from './defineService'

/**
 * Paths here start with this prefix, directly or through `sphinx`. For the kind "redis",
 * `${base}/${kind}/rate` becomes "/v1/microservice-protected/redis/rate".
 */
const base = '/v1/microservice-protected'

/**
 * Exists at run time as well as for the compiler. `ServiceInstance.status` takes its type from the
 * keys, so a state added here becomes valid there without a second edit.
 */
export const ContainerStatus = names(
  'CONTAINER_STATUS_UNKNOWN',
  'NEW',
  'PENDING',
  'CREATED',
  'RUNNING',
  'PAUSED',
  'STOPPED',
  'DELETED',
)

/** A service that runs beside the hosting account. */
export interface ServiceInstance {
  /**
   * May be missing altogether, which callers have to handle besides the explicit
   * CONTAINER_STATUS_UNKNOWN.
   */
  status?: keyof typeof ContainerStatus
  /** A restart, a re-creation, a removal is under way. */
  need_reload?: boolean
  need_recreate?: boolean
  need_delete?: boolean
  /** The name of its plan; Sphinx has none. */
  rate?: string
  /** Megabytes. */
  memory_limit?: number | string
  /** Roubles a day. */
  option_rate?: number | string
  /** Its plan is no longer sold. */
  option_is_archived?: boolean
  /** Tarantool's. */
  admin_password?: string
}

/**
 * The same literal serves as a path segment in `instanceEndpoints`, as the key of the instance in
 * `Holding` and, in upper case, as `Service.type`. A new kind must therefore be spelled as the
 * back end spells it in all three places.
 */
export type InstanceKind = 'redis' | 'memcached' | 'tarantool' | 'sphinx'
/**
 * For "redis" this is `{ redis?: ServiceInstance }`; for the whole union it has one optional key
 * per kind. An empty object is valid, so the instance must be tested before use.
 */
type Holding<Kind extends InstanceKind> = Partial<Record<Kind, ServiceInstance>>

export type InstanceErrorCode =
  | '_'
  | 'MONEY_NOT_ENOUGH'
  | 'ALREADY_EXISTS'
  | 'INVALID_RATE'
  | 'SERVICE_UNAVAILABLE'
  | 'INVALID_PASSWORD'
  | 'CONTAINER_BUSY'
/**
 * Both members are optional and the type does not make them exclude each other, so a caller has to
 * test which one came. After a Redis restart the instance is at `success.redis`, not at `success`
 * itself.
 */
export interface InstanceChange<Kind extends InstanceKind = InstanceKind> {
  success?: Holding<Kind>
  error?: Refusal<InstanceErrorCode>
}
/** `available`: the customer may have one. */
export type InstanceInfo<Kind extends InstanceKind = InstanceKind> = Holding<Kind> & { available?: boolean }

/**
 * CPU and memory endpoints answer with this same shape, so the unit of `value` follows from the
 * endpoint that was called and has to be remembered by the caller.
 */
export interface Statistic {
  /** Unix seconds; megabytes or CP. */
  point?: { timestamp?: number; value?: number }[]
}

/**
 * Shared by a single scan and by the summary in `Service.imunify`, so a new state has to be
 * handled in both places.
 */
export type ScanStatus = 'STATUS_UNSPECIFIED' | 'IN_PROGRESS' | 'COMPLETED' | 'ERROR'

/**
 * The type is in upper case while the instance sits under the lower-case key: an entry of type
 * "REDIS" has its data in `redis`. This is not a discriminated union, so testing `type` does not
 * tell the compiler that the key is present.
 */
export interface Service extends Holding<InstanceKind> {
  type?: Uppercase<InstanceKind> | 'TYPE_UNSPECIFIED' | 'IMUNIFY' | 'SITEMAP' | 'SITE_ANALYZER' | 'RANK_TRACKER'
  available?: boolean
  imunify?: { check_status?: { status?: ScanStatus } }
}

export class ManageServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.manage.ManageServiceHttpClient',
  // Tarantool's entry holds its password.
  { getServices: get<Empty, { service?: Service[] }>(`${base}/services`, confidential) },
) {}

/* @__NO_SIDE_EFFECTS__ */
const instanceEndpoints = <Kind extends InstanceKind>(kind: Kind) => ({
  get: get<Empty, InstanceInfo<Kind>>(`${base}/${kind}`, confidential),
  getCpuStatistic: get<Empty, Statistic>(`${base}/${kind}/statistic/cpu`),
  getMemoryStatistic: get<Empty, Statistic>(`${base}/${kind}/statistic/memory`),
  restart: post<Empty, InstanceChange<Kind>>(`${base}/${kind}/restart`),
  delete: del<Empty, InstanceChange<Kind>>(`${base}/${kind}`, unrepeatable),
})

/* @__NO_SIDE_EFFECTS__ */
const keyValueEndpoints = <Kind extends InstanceKind>(kind: Kind) => ({
  ...instanceEndpoints(kind),
  create: post<{ rate: string; admin_password?: string }, InstanceChange<Kind>>(`${base}/${kind}`),
  updateRate: put<{ rate: string }, InstanceChange<Kind>>(`${base}/${kind}/rate`, unrepeatable),
})

/**
 * The key-value clients differ only in the service name and the kind. The literal passed here
 * fixes both the paths and the key under which answers hold the instance.
 */
export class RedisServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.redis.RedisServiceHttpClient',
  keyValueEndpoints('redis'),
) {}
export class MemcachedServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.memcached.MemcachedServiceHttpClient',
  keyValueEndpoints('memcached'),
) {}
export class TarantoolServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.tarantool.TarantoolServiceHttpClient',
  keyValueEndpoints('tarantool'),
) {}

// Sphinx

/** The times are in crontab syntax. */
export interface IndexSchedule {
  enabled?: boolean
  /**
   * As in crontab, minute "30" and hour "4" with "*" in the other three mean 04:30 every day. The
   * values are strings because such patterns are not numbers.
   */
  minute?: string
  hour?: string
  day_of_month?: string
  month?: string
  day_of_week?: string
}
/**
 * An index is identified by `name` here, but requests that act on indexes call the same thing
 * `index_name`.
 */
export interface SphinxIndex {
  name?: string
  last_update?: string
  status?: 'UNKNOWN' | 'INDEXING' | 'INDEXED' | 'FAILED' | 'OOM'
  /** Megabytes, by file name. */
  file_size?: Record<string, number | string>
  /** Without a source it needs no indexing. */
  has_source?: boolean
  /** Its section of the configuration file. */
  config_data?: string
  schedule?: IndexSchedule
  indexing_output?: string
  distributed?: boolean
}
export interface SearchdInfo {
  running?: boolean
  auto_start?: boolean
}
export type SphinxPorts = Partial<Record<'sphinx' | 'mysql', { external_port?: number }>>
/**
 * Without a second argument the code is any string, so the compiler cannot check a comparison
 * against it. The default `object` for success says only that the member is present, not what it
 * holds.
 */
export interface Outcome<Success = object, Code extends string = string> {
  success?: Success
  error?: Refusal<Code>
}
type Configuration = { configuration: string }
/**
 * A list even for one index: `{ index_name: ['goods'] }`.
 */
type IndexNames = { index_name: string[] }

/**
 * Must stay equal to the path that `instanceEndpoints('sphinx')` builds for itself, since the
 * client below mixes endpoints from both.
 */
const sphinx = `${base}/sphinx`

/** The configuration holds the passwords of databases, and so does each index with its part of it. */
export class SphinxServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.sphinx.SphinxServiceHttpClient',
  {
    ...instanceEndpoints('sphinx'),
    create: post<{ memory_limit: string }, InstanceChange<'sphinx'>>(sphinx),
    updateMemoryLimit: put<{ memory_limit: string }, InstanceChange<'sphinx'>>(`${sphinx}/memory-limit`, unrepeatable),
    getConfiguration: get<Empty, Partial<Configuration>>(`${sphinx}/configuration`, confidential),
    updateConfiguration: put<Configuration, Outcome<object, '_' | 'INVALID_CONFIGURATION'>>(`${sphinx}/configuration`),
    checkConfiguration: post<Configuration, Outcome<{ result?: string }, '_' | 'INVALID_CONFIGURATION'>>(
      `${sphinx}/configuration/check`,
      asRead,
    ),
    getIndexes: get<Empty, { index?: SphinxIndex[] }>(`${sphinx}/indexes`, confidential),
    getIndex: get<{ name: string }, { index?: SphinxIndex }>(`${sphinx}/indexes/{name}`, confidential),
    startIndexing: post<IndexNames, Outcome>(`${sphinx}/indexing`),
    updateIndexSchedule: put<{ item: { index_name: string; schedule: IndexSchedule }[] }, Outcome>(
      `${sphinx}/schedule`,
    ),
    deleteIndexes: del<IndexNames, Outcome>(`${sphinx}/indexes`),
    getSearchd: get<Empty, SearchdInfo>(`${sphinx}/searchd`),
    updateSearchdStatus: put<{ status: 'RUNNING' | 'STOPPED' }, Outcome>(`${sphinx}/searchd/status`),
    updateSearchdAutoStart: put<{ enabled: boolean }, Outcome>(`${sphinx}/searchd/auto-start`),
    getSearchdLog: get<Empty, { log?: string }>(`${sphinx}/searchd/log`, confidential),
    executeQuery: post<{ query: string }, Outcome<{ output?: string }, '_' | 'OUTPUT_LIMIT_EXCEEDED'>>(
      `${sphinx}/query`,
    ),
    getPorts: get<Empty, { ports?: SphinxPorts }>(`${sphinx}/ports`),
    updatePortStatus: put<{ status: 'OPEN' | 'CLOSED' }, Outcome>(`${sphinx}/ports/status`),
    getAllowedList: get<Empty, { allowed_ip?: string[] }>(`${sphinx}/allowed`),
    updateAllowed: put<{ allowed_ip: string[] }, Outcome>(`${sphinx}/allowed`),
  },
) {}

// The scanner of the antivirus section

export type ScanMode = 'MODE_UNSPECIFIED' | 'EXPRESS' | 'EXPERT' | 'PARANOIAC'
export interface Scan {
  id?: number
  site_id?: number
  status?: ScanStatus
  mode?: ScanMode
  has_virus?: boolean
  end_date?: string
}
export interface ImunifySite {
  id?: number
  /** Of its directory. */
  name?: string
  last_scan?: Scan
}
export type StartScanErrorCode = '_' | 'EMPTY_SITE_LIST' | 'DISK_QUOTA_EXCEEDED' | 'ALREADY_IN_PROGRESS'

/**
 * `startScan` answers with objects that hold a `scan_id`, while `getScans` takes bare numbers: `[{
 * scan_id: 7 }]` has to become `[7]`, leaving out entries without an id. The site id is a number
 * when a scan is started but a string for `getSiteReports`.
 */
export class ImunifyServiceHttpClient extends defineService(
  'zorun.microserviceProtected.v1.imunify.ImunifyServiceHttpClient',
  {
    getSites: get<Empty, { site?: ImunifySite[] }>(`${base}/imunify/sites`),
    getCpuStatistic: get<Empty, Statistic>(`${base}/imunify/statistic/cpu`),
    getSiteReports: get<{ site_id: string }, { scan?: Scan[] }>(`${base}/imunify/sites/{site_id}/reports`),
    startScan: post<
      { site: { site_id?: number; mode: ScanMode; notify: boolean }[] },
      Outcome<{ scan?: { scan_id?: number }[] }, StartScanErrorCode>
    >(`${base}/imunify/scans`),
    getScans: get<{ scan_id: number[] }, { scan?: Scan[] }>(`${base}/imunify/scans`, confidential),
  },
) {}
