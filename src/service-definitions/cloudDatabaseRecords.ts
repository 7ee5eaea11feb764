/** What the records of `cloud.v1` tell of managed databases. */

export type MysqlEngineKey = 'mysql5' | 'mysql8' | 'mysql84'
export type PostgresqlEngineKey = 'postgresql14' | 'postgresql15' | 'postgresql164'
export type DatabaseEngineKey = MysqlEngineKey | PostgresqlEngineKey
/** A record has its part under the key of its engine and version. */
export type ByEngine<Part> = { [Key in DatabaseEngineKey]?: Part }

/** 64 bits wide, so it may come as a text. */
type Size = number | string

/** Memory and disk in megabytes. */
export interface DatabaseResources {
  cpu_count?: number
  memory?: Size
  disk_size?: Size
}

export interface DatabaseEngineInfo {
  configuration?: DatabaseResources
  /** Bytes. */
  disk_used?: Size
  host?: string
  port?: number
  address_info?: { public?: { ip?: string }[]; private?: { ip?: string }[] }
  /** MySQL's web tool. */
  pma_url?: string
  pma_installing?: boolean
  /** PostgreSQL's. */
  webui_url?: string
  webui_installing?: boolean
}

export interface ParamConfig {
  name?: string
  documentation_link?: string
  /** One of these five tells the type. */
  integer_value?: object
  float_value?: object
  string_value?: object
  enum_value?: { value?: string[] }
  set_value?: { value?: string[] }
}
export type DatabaseParams = Record<string, string>
export interface DatabaseConfig {
  param?: DatabaseParams
  param_default?: DatabaseParams
  param_config?: ParamConfig[]
}

export interface DatabaseConfigurationInfo extends DatabaseResources, Omit<DatabaseConfig, 'param'> {
  version?: string
  display_version?: string
}

export interface MysqlAccess {
  /** An address, a domain, "localhost", or "%" for any. */
  host?: string
  password?: string
}
export interface MysqlDb {
  /** Its user bears the same. */
  name: string
  description?: string
  /** Bytes. */
  size?: Size
  access?: MysqlAccess[]
  /** That of the access from "localhost". */
  pma_password_saved?: boolean
}

export interface PgDb {
  name: string
  owner?: string
  description?: string
  /** Bytes. */
  size?: Size
}
export interface PgRole {
  name: string
  password?: string
  parent_role?: string[]
  /** Built in. */
  predefined?: boolean
}
export interface PgRemoteAccessState {
  subnet_address?: string[]
}

export interface MysqlCreateParams {
  db_name: string
  access_password: string
  param: DatabaseParams
  save_pma_password: boolean
}
export interface PostgresqlCreateParams {
  db_name: string
  role_name: string
  password: string
  param: DatabaseParams
}

export type MysqlPasswordCode = 'INVALID_ACCESS_PASSWORD' | 'BLACKLISTED_ACCESS_PASSWORD'
export type PgPasswordCode = 'INVALID_PASSWORD' | 'BLACKLISTED_PASSWORD'
type CreateCode =
  | '_'
  | 'INSUFFICIENT_FUNDS'
  | 'CONFIGURATION_NOT_FOUND'
  | 'INVALID_DISPLAY_NAME'
  | 'INVALID_DESCRIPTION'
  | 'INVALID_DB_NAME'
  | 'TEMPORARILY_UNAVAILABLE'
  | 'SERVICE_DISABLED'
  | 'INVALID_CONFIG_PARAMS'
  | 'PROJECT_NOT_FOUND'
export type CreateError = CreateCode | MysqlPasswordCode
export type PgCreateError =
  | CreateCode
  | PgPasswordCode
  | 'INVALID_ROLE_NAME'
  | 'DB_NAME_IS_RESERVED'
  | 'ROLE_NAME_IS_RESERVED'
