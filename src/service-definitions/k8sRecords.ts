/** The records of the Kubernetes service. Any field but an identifier may be missing from a reply. */

/** "BLOCKED" and "REMOVING" are not declared by the service, but understood should it send them. */
export type ClusterStatus = 'UNKNOWN' | 'PROVISIONING' | 'HEALTHY' | 'DEGRADED' | 'FAILED' | 'BLOCKED' | 'REMOVING'
export type WorkerGroupStatus = 'UNKNOWN' | 'SCALING_UP' | 'SCALING_DOWN' | 'RUNNING' | 'REMOVING' | 'REMOVED'
export type NodeStatus = 'UNKNOWN' | 'PENDING' | 'RUNNING' | 'STOPPED' | 'REMOVING' | 'REMOVED'
export type AddonStatus = 'UNKNOWN' | 'PENDING' | 'INSTALLING' | 'INSTALLED' | 'ERROR' | 'REMOVING'
/** "_" is unset. */
export type TaintEffect = '_' | 'NO_EXECUTE' | 'NO_SCHEDULE' | 'PREFER_NO_SCHEDULE'
/** The release channel. */
export type MaintenanceStrategy = 'UNDEFINED' | 'STABLE_2' | 'FAST_1' | 'NEW_0'
export type DayOfWeek = 'ANY' | 'MONDAY' | 'TUESDAY' | 'WEDNESDAY' | 'THURSDAY' | 'FRIDAY' | 'SATURDAY' | 'SUNDAY'
export type IpamMode = 'MULTI_POOL' | 'CLUSTER_POOL'
export type StatisticPeriod = 'HOUR' | 'DAY' | 'WEEK' | 'MONTH'

/** Roubles. */
export interface Price {
  price_day?: number
  price_month?: number
}

export interface MasterNodeConfig {
  cpu?: number
  memory_mb?: number
}
export interface WorkerNodeConfig extends MasterNodeConfig {
  /** MB. */
  nvme_size?: number
}
/** A preset or a node of one's own, never both. */
export interface ControlPlaneChoice {
  control_plane_configuration_preset_name?: string
  control_plane_node_config?: MasterNodeConfig
}

export interface MaintenanceCustomTime {
  /** "ANY" alone: every day. */
  day_of_week?: DayOfWeek[]
  /** "03:00", "07:00", "+03:00". */
  maintenance_time?: { update_from?: string; update_to?: string; update_timezone?: string }
}
/** Exactly one of the two. */
export interface MaintenanceWindowData {
  any_time?: Record<string, never>
  custom_time?: MaintenanceCustomTime
}
export interface MaintenanceWindow {
  window_id?: string
  window_data?: MaintenanceWindowData[]
}

export interface NetworkInfo {
  /** The pods' network. */
  cidr?: string
  /** The services' network. */
  service_cluster_ip?: string
  /** The prefix length of each node's share of the pods' network. */
  subnet_mask_node?: number
  ipam_mode?: IpamMode
}

/** Who signs users in to the cluster's API. Without fields: nobody. */
export interface OidcProvider {
  issuer_url?: string
  client_id?: string
}

export interface ClusterInfo extends ControlPlaneChoice {
  id: string
  slug: string
  display_name?: string
  description?: string
  region?: { id?: string }
  version?: string
  status?: ClusterStatus
  configuration_info?: { name?: string; node_config_info?: MasterNodeConfig }
  maintenance?: { strategy?: MaintenanceStrategy; window?: MaintenanceWindow[] }
  network_info?: NetworkInfo
  oidc?: OidcProvider
  worker_group?: WorkerGroup[]
  /** Without the worker groups. */
  price_day?: number
  ui_pinned?: boolean
  ui_pin_changed_at?: string
  display_rank?: string
  project_id?: string
  created_at?: string
  /** Where the file is downloaded from. */
  kubeconfig?: string
}

export interface WorkerGroupConfiguration {
  /** Unique within the cluster, and the group's place in addresses. */
  display_name?: string
  node_count?: number
  worker_group_configuration_preset_name?: string
  worker_group_node_config?: WorkerNodeConfig
  autoscale_config?: { enabled?: boolean; min_nodes?: number; max_nodes?: number }
  /** Ids of the customer's SSH keys. */
  ssh_keys?: number[]
  /** In replies only: it is never sent back. */
  node_config?: WorkerNodeConfig
}
export interface NodeInfo {
  id: string
  /** Name and addresses are empty while the node is being made. */
  name?: string
  status?: NodeStatus
  local_ip?: string
  public_ip?: string
  /** UTC, without a zone behind it. */
  created_at?: string
}
export interface Label {
  key?: string
  value?: string
}
export interface Taint extends Label {
  effect?: TaintEffect
}
export interface LabelsConfiguration {
  enabled?: boolean
  label_info?: Label[]
}
export interface TaintsConfiguration {
  enabled?: boolean
  taint_info?: Taint[]
}
export interface AutohealingConfiguration {
  enabled?: boolean
}
export interface WorkerGroup {
  id: string
  status?: WorkerGroupStatus
  /** Of all its nodes. */
  price_day?: number
  group_configuration?: WorkerGroupConfiguration
  node_info?: NodeInfo[]
  label_info?: LabelsConfiguration
  taint_info?: TaintsConfiguration
  autohealing_info?: AutohealingConfiguration
}
export interface NewWorkerGroup {
  configuration: WorkerGroupConfiguration
  label_config?: LabelsConfiguration
  taint_config?: TaintsConfiguration
  autohealing_config?: AutohealingConfiguration
}

export interface NewCluster extends ControlPlaneChoice {
  /** The display name in lower case, with hyphens. */
  name: string
  display_name: string
  description?: string
  region: string
  configuration_name: string
  version: string
  project_id: string
  worker_group: NewWorkerGroup[]
  ui_pinned?: boolean
  ui_pinned_after_rank?: string
  strategy?: MaintenanceStrategy
  window_data?: MaintenanceWindowData[]
  network_info?: NetworkInfo
  oidc?: OidcProvider
}

export interface K8sRegion {
  id: string
  name?: string
  name_en?: string
  country?: string
  available?: boolean
}
export interface VersionData {
  default_version?: string
  version_info?: { version?: string }[]
}
export interface RangeSetting {
  range?: { min?: number; max?: number }
  /** What lies below it is shown, but can't be ordered. */
  available_range?: { min?: number }
  step?: number
}
/** Memory and disk in MB; master nodes have no disk to choose. */
export interface ConfiguratorSettings {
  cpu_settings?: RangeSetting
  memory_settings?: RangeSetting
  nvme_settings?: RangeSetting
}
export interface ControlPlaneConfiguration {
  name: string
  display_name?: string
  display_name_en?: string
  description?: string
  description_en?: string
  note?: string
  note_en?: string
  master_node_count?: number
}
export interface ControlPlanePreset extends Price {
  name: string
  /** Several configurations may each have a preset of one name. */
  configuration_name?: string
  cpu_count?: number
  memory_mb?: number
  title?: string
  title_en?: string
  description?: string
  description_en?: string
  is_promo?: boolean
}
/** Its prices are of one node. */
export interface WorkerGroupPreset extends Price {
  name: string
  cpu_count?: number
  memory_mb?: number
  nvme_mb?: number
}

export interface AddonInfo {
  name: string
  display_name?: string
  version?: string
  status?: AddonStatus
  is_installed?: boolean
  is_k8s_version_compatible?: boolean
  meta?: {
    /** Comes with every cluster and stays. */
    preinstalled?: boolean
    icon_link?: string
    description?: string
    description_en?: string
    tooltip_text?: string
    tooltip_text_en?: string
    /** Two parallel lists. */
    docker_image?: string[]
    docker_image_version?: string[]
    official_url?: string
    docs_url?: string
    k8s_min_version?: string
  }
}

export interface K8sLimits {
  cluster_limit: number
  worker_groups_per_cluster_limit: number
  nodes_per_cluster_limit: number
  pods_per_node_limit: number
}
export interface K8sServiceStatus {
  /** Only while the service is down. Both texts may hold markup. */
  unavailable?: { message?: string; message_en?: string }
}

/** CPU in percent of one core, the control plane's memory in MB, all else in percent. */
export interface K8sSeries {
  date?: string[]
  value?: number[]
}
export interface WorkerGroupSeries {
  /** Of the group as a whole. */
  data?: K8sSeries
  node_info?: { node_id?: string; data?: K8sSeries }[]
}
export interface PodsStatusSeries {
  namespace?: string
  date?: string[]
  running?: number[]
  pending?: number[]
  failed?: number[]
  succeeded?: number[]
  unknown?: number[]
}
export interface RestartCountSeries {
  namespace?: string
  date?: string[]
  restarts?: number[]
}
