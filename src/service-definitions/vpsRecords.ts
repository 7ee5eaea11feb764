/** The records of the package `vps.v1`. Memory and disk sizes are in megabytes, prices in roubles. */

/** What every cloud list takes. Write `filter` with `@/core/listLanguage`; without `limit` everything comes. */
export interface ListRequest {
  offset?: number
  limit?: number
  filter?: string
  sort?: string
}

export interface Prices {
  price_hour?: number
  price_day?: number
  price_month?: number
}
export interface ConfigurationParams {
  cpu_count: number
  memory: number
  disk_size: number
}
export interface VpsConfiguration extends Partial<ConfigurationParams>, Prices {
  id?: string
  name?: string
  /** "normal_cpu", "high_cpu" or another of `configuration_groups`. */
  group?: string
  region?: string
  /** Mbit/s. */
  bandwidth_public?: number
  /** Its sizes were chosen freely. */
  configurable?: boolean
  custom?: boolean
  /** Can be ordered now. */
  available?: boolean
  additional_info?: string
  additional_info_en?: string
}
export interface ConfigurationGroup {
  group: string
  name: string
}
export interface Region {
  id: string
  name?: string
  name_en?: string
  short_name?: string
  /** Two letters. */
  country?: string
  available?: boolean
  priority?: number
}

export interface ResourceSettings {
  step: number
  /** The slider's full scale. */
  range: { min: number; max: number }
  /** What the chosen source or server allows of it. */
  available_range: { min: number; max?: number }
}
export interface ConfiguratorSettings {
  cpu_settings: ResourceSettings
  memory_settings: ResourceSettings
  disk_settings: ResourceSettings
}

export interface SoftwareCategory {
  sys_name: string
  name?: string
  name_en?: string
  is_main?: boolean
  /** Markup from outside. */
  icon_svg?: string
}
export interface SoftwareLicense {
  id: number
  display_name?: string
  plan?: string
  primary?: boolean
  billing?: { hourly?: Prices; daily?: Prices; monthly?: Prices }
  additional_info?: string
  additional_info_en?: string
}
export interface SoftwareFieldCommon {
  variable: string
  default_value?: string
  label?: string
  label_en?: string
  description?: string
  description_en?: string
  validation_regex?: string
  validation_error_text?: string
  validation_error_text_en?: string
  is_additional?: boolean
  /** Has an editor of its own. */
  is_custom?: boolean
}
/** Holds exactly one of the four. */
export interface SoftwareFieldData {
  password_field?: { common: SoftwareFieldCommon; auto_generated?: boolean }
  email_field?: { common: SoftwareFieldCommon }
  text_field?: { common: SoftwareFieldCommon; is_editable?: boolean }
  domain_field?: { common: SoftwareFieldCommon; allow_tech_domain?: boolean }
}
/** An item of the marketplace. */
export interface SoftwareInfo {
  id?: number
  /** "userimage" on a server made from the customer's own image. */
  name?: string
  slug?: string
  display_name?: string
  version?: string
  description?: string
  description_en?: string
  documentation_slug?: string
  is_available?: boolean
  requirements?: Partial<ConfigurationParams>
  requires_public_ip?: boolean
  allowed_ipv6_only?: boolean
  metadata?: {
    icon?: string
    icon2x?: string
    weight?: number
    is_pinned?: boolean
    is_new?: boolean
    primary_color?: string
    secondary_color?: string
  }
  category?: SoftwareCategory[]
  license?: SoftwareLicense[]
  field_data?: SoftwareFieldData[]
}
export interface SoftwareFieldValue {
  variable: string
  value?: string
  type?: 'UNKNOWN' | 'DOMAIN' | 'TEXT' | 'EMAIL' | 'PASSWORD'
  label_ru?: string
  label_en?: string
}
export interface InstalledSoftwareInfo extends SoftwareInfo {
  status?: 'PENDING' | 'INSTALLING' | 'INSTALLED' | 'ERROR' | 'CANCEL'
  /** Of its web interface. */
  address?: string
  field_value?: SoftwareFieldValue[]
}

export interface SshKey {
  id: number
  name: string
  fingerprint?: string
}

export type AddressFamily = 'IP_V4' | 'IP_V6'
export interface PrivateNetwork {
  id: string
  region: string
  subnet?: string
  /** Length of the prefix. */
  mask?: number
}
export interface AdditionalIp {
  /** An IPv4 address, or an IPv6 subnet with its "/64". */
  ip: string
  /** Empty while it belongs to no server. */
  vps_id?: string
  region?: string
}

export type VpsStatus =
  | 'CREATING'
  | 'STARTING'
  | 'RUNNING'
  | 'STOPPING'
  | 'STOPPED'
  | 'RESTARTING'
  | 'REINSTALLING'
  | 'RECONFIGURING'

/** A virtual server. */
export interface VpsInfo {
  id: string
  slug: string
  display_name: string
  hostname?: string
  description?: string
  status?: VpsStatus
  date_create?: string
  configuration?: VpsConfiguration
  region?: string
  ssh_keys?: SshKey[]
  has_password?: boolean
  manage_enabled?: boolean
  ip_address?: string
  /** Every public address; an IPv6 subnet is one without a dot. */
  additional_ip_address?: string[]
  private_network?: { network: PrivateNetwork; ip: string[] }[]
  rescue_mode?: boolean
  migrating?: boolean
  host_unavailable?: boolean
  unblocking?: boolean
  restoring?: boolean
  /** Switched off, only the disk is kept. */
  archived?: boolean
  unarchiving?: boolean
  disk_used?: string
  disk_left?: string
  /** The provider's file manager may reach the server. */
  zorun_ssh_access_allowed?: boolean
  technical_domain?: string
  software_domain?: string
  software?: InstalledSoftwareInfo
  link_slug?: string
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  display_rank?: string
  project_id?: string
  feature_flags?: { network_disk_immediate_attach_allowed?: boolean }
}

export interface ProcessInfo {
  pid: number
  name: string
  cpu_percent: number | string
  mem_percent: number | string
  /** Bytes. */
  rss: number
  virt: number
  /** Seconds of processor time. */
  time_running: number
  nice: number
  /** One letter: R running, S sleeping, Z zombie … */
  state: string
  user: string
}

export interface BackupCopy {
  id: string
  vps_id: string
  vps_name?: string
  date: string
}
export interface BackupFile {
  /** ".." is the way up. */
  name: string
  path?: string
  ext?: string
  is_dir?: boolean
  is_link?: boolean
  mtime?: string
  size?: number
}
/** Travels as its number. */
export enum FileErrorCode {
  INTERNAL_ERROR,
  PERMISSION_DENIED,
  FILE_EXISTS,
  DISK_QUOTA_EXCEEDED,
}
/** An order to restore files from a copy, or to download it. */
export interface OrderInfo {
  id: string
  type?: 'DOWNLOAD' | 'RESTORE'
  status: 'PROCESSING' | 'COMPLETED' | 'ERROR' | 'COMPLETED_PARTIALLY'
  date_create: string
  date_complete?: string
  vps_id: string
  vps_name?: string
  path?: string[]
  /** Restored without stopping the server. */
  affect_live?: boolean
  copy_info?: BackupCopy
  /** By the file's path. */
  error_details?: { file_error?: { error?: Record<string, FileErrorCode> } }
}

export interface Snapshot {
  /** Digits. */
  id: string
  vps_id: string
  vps_name?: string
  vps_exists?: boolean
  /** Its name. */
  description?: string
  status: 'CREATING' | 'DONE' | 'RESTORING' | 'DELETED'
  date_create: string
  region?: string
  /** The smallest server that it fits. */
  configuration?: Partial<ConfigurationParams>
  price_day?: number
  installed_software?: SoftwareInfo
}
export interface Restore {
  id: string
  vps_id: string
  vps_name?: string
  snapshot?: Snapshot
  target_type?: 'EXISTING_VPS' | 'NEW_VPS'
  status: 'PROCESSING' | 'COMPLETED'
  date_create: string
  date_complete?: string
}
