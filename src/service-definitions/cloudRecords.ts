/** The records of the package `cloud.v1`. Each product adds its own part to `Service`, its configuration and its order. */
import type {
  ByEngine,
  CreateError,
  DatabaseConfigurationInfo,
  DatabaseEngineInfo,
  MysqlCreateParams,
  PgCreateError,
  PostgresqlCreateParams,
} from './cloudDatabaseRecords'
import type { CdnCreateError, CdnCreateParams, CdnResource } from './cloudCdn.v1'
import type { S3CreateCode, S3CreateParams, S3Storage } from './cloudS3.v1'
import type { Refusal } from './defineService'

export type MysqlVersion = 'MYSQL5' | 'MYSQL8' | 'MYSQL84'
export type PostgresqlVersion = 'POSTGRESQL14' | 'POSTGRESQL15' | 'POSTGRESQL164'
export type ServiceType = MysqlVersion | PostgresqlVersion | 'S_3' | 'CDN' | 'NETWORK_DRIVE'
export type ServiceStatus = 'CREATING' | 'RUNNING' | 'RESTARTING' | 'STOPPED' | 'RECONFIGURING' | 'SUSPENDED'
export type ServiceView = 'SERVICE_VIEW_FULL' | 'SERVICE_VIEW_BASIC'
export type StatisticPeriod = 'UNKNOWN' | 'HOUR' | 'DAY' | 'WEEK' | 'MONTH' | 'YEAR'
/** Of an order to restore a database. */
export type RestoreOrderStatus = '_' | 'PROCESSING' | 'COMPLETED' | 'ERROR'

export type StorageClass = '_' | 'NVME' | 'HDD'
export interface MountedResource {
  /** The server's id. */
  service_id: string
  type?: '_' | 'VPS'
  mount_status: 'MOUNTING' | 'MOUNTED' | 'UNMOUNTING'
}
export interface NetworkDrive {
  id?: string
  /** Gigabytes. */
  size: number
  storage_class?: StorageClass
  /** Absent while the drive is detached. */
  mounted_resource?: MountedResource
}

/** A managed database, an object storage, a CDN resource or a network drive. */
export interface Service extends ByEngine<DatabaseEngineInfo> {
  id: string
  slug: string
  display_name: string
  description?: string
  type: ServiceType
  status?: ServiceStatus
  status_details?: '_' | 'SUSPENDED_INSUFFICIENT_FUNDS' | 'SUSPENDED_SERVICE_MAINTENANCE'
  configuration_id?: string
  region?: string
  project_id?: string
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  display_rank?: string
  created_at?: string
  price_day?: number
  price_month?: number
  manage_enabled?: boolean
  migrating?: boolean
  unblocking?: boolean
  restoring?: boolean
  /** What monitoring watches of it; of a database, the first. */
  monitorable_resources?: string[]
  network_drive?: NetworkDrive
  s3?: S3Storage
  cdn?: CdnResource
}

export interface ServiceConfiguration extends ByEngine<DatabaseConfigurationInfo> {
  id: string
  type: ServiceType
  region?: string
  display_name?: string
  /** A drive's: of one gigabyte. */
  price_day?: number
  price_month?: number
  /** Gigabytes. */
  network_drive?: { min_size: number; max_size: number; step_size: number; storage_class?: StorageClass }
}

export interface CreateServiceRequest {
  configuration_id: string
  display_name: string
  description?: string
  region?: string
  project_id?: string
  ui_pinned?: boolean
  ui_pinned_after_rank?: string
  /** A JSON text. */
  extra?: string
  /** Exactly one of these. */
  mysql_params?: MysqlCreateParams
  postgresql_params?: PostgresqlCreateParams
  s3_params?: S3CreateParams
  cdn_params?: CdnCreateParams
  network_drive_params?: { size: number }
}
export type NetworkDriveCreateCode =
  | '_'
  | 'INSUFFICIENT_FUNDS'
  | 'CONFIGURATION_NOT_FOUND'
  | 'INVALID_DISPLAY_NAME'
  | 'INVALID_DESCRIPTION'
  | 'TEMPORARILY_UNAVAILABLE'
  | 'SERVICE_DISABLED'
  | 'PROJECT_NOT_FOUND'
  | 'NETWORK_DRIVE_LIMIT_REACHED'
  | 'INVALID_SIZE'
  | 'SIZE_LIMIT_REACHED'
export interface CreateServiceResponse {
  service?: Service
  mysql_error?: Refusal<CreateError>
  postgresql_error?: Refusal<PgCreateError>
  s3_error?: Refusal<S3CreateCode>
  cdn_error?: CdnCreateError
  network_drive_error?: Refusal<NetworkDriveCreateCode>
}

export interface Project {
  id: string
  name: string
  description?: string
  /** Cannot be removed, and takes the services of those that are. */
  is_default?: boolean
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  /** In the rank list by which the request was sorted. */
  display_rank?: string
}
