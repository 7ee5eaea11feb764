import { aboutMoney, defineService, del, get, post, put, unrepeatable, type Empty, type Refusal } from './defineService'
import type {
  AddonInfo,
  AutohealingConfiguration,
  ClusterInfo,
  ConfiguratorSettings,
  ControlPlaneChoice,
  ControlPlaneConfiguration,
  ControlPlanePreset,
  K8sLimits,
  K8sRegion,
  K8sSeries,
  K8sServiceStatus,
  LabelsConfiguration,
  MaintenanceStrategy,
  MaintenanceWindow,
  MaintenanceWindowData,
  NewCluster,
  NewWorkerGroup,
  PodsStatusSeries,
  Price,
  RestartCountSeries,
  StatisticPeriod,
  TaintsConfiguration,
  VersionData,
  WorkerGroup,
  WorkerGroupConfiguration,
  WorkerGroupPreset,
  WorkerGroupSeries,
} from './k8sRecords'

export type * from './k8sRecords'

type Refused<Code extends string = never> = { error?: Refusal<'INTERNAL_ERROR' | Code> }
type CustomerRefused<Code extends string = never> = Refused<'CUSTOMER_NOT_FOUND' | Code>
type ClusterRefused<Code extends string = never> = CustomerRefused<'CLUSTER_NOT_FOUND' | Code>
type GroupRefused<Code extends string = never> = ClusterRefused<'WORKER_GROUP_NOT_FOUND' | Code>

export type OfCluster = { cluster_id: string }
export type OfGroup = OfCluster & { id: string }
export type OfNode = OfGroup & { node_id: string }
type OfWindow = OfCluster & { window_id: string }
type WithCluster = { cluster?: ClusterInfo }
type WithGroup = { group?: WorkerGroup }

export interface ClusterListQuery {
  offset?: number
  limit?: number
  filter?: string
  sort?: string
}
export type CreateClusterCode =
  | 'INSUFFICIENT_FUNDS'
  | 'BLOCKED'
  | 'PROJECT_NOT_FOUND'
  | 'CLUSTER_LIMIT_EXCEEDED'
  | 'WORKER_GROUP_REQUIRED'
  | 'REQUIRED_VALIDATION_FAILED'
  | 'INVALID_CONFIGURATION'
  | 'INVALID_REGION'
  | 'INCORRECT_KUBERNETES_VERSION'
  | 'INVALID_WORKER_GROUP_CONFIGURATION'
  | 'INVALID_NETWORK_CONFIGURATION'
  | 'DISPLAY_NAME_TOO_LONG'
  | 'DESCRIPTION_TOO_LONG'
  | 'WORKER_GROUP_LIMIT_EXCEEDED'
  | 'INVALID_LABEL_DATA'
  | 'INVALID_TAINT_DATA'
export type UpdateClusterCode =
  | 'BLOCKED'
  | 'INCORRECT_KUBERNETES_VERSION'
  | 'CLUSTER_BLOCKED'
  | 'ALREADY_RECONFIGURING'
  | 'INVALID_NODES_COUNT'
  | 'UPDATE_CLUSTER_FORBIDDEN'
  | 'DISPLAY_NAME_TOO_LONG'
  | 'DESCRIPTION_TOO_LONG'
  | 'VERSION_UPDATE_NOT_AVAILABLE'
export type UpdateConfigurationCode =
  | 'CONFIGURATION_NOT_FOUND'
  | 'CONFIGURATION_ALREADY_APPLIED'
  | 'CLUSTER_BLOCKED'
  | 'UPDATE_CLUSTER_FORBIDDEN'

export class ClusterServiceHttpClient extends defineService('zorun.k8s.v1.cluster.ClusterServiceHttpClient', {
  createCluster: post<NewCluster, WithCluster & CustomerRefused<CreateClusterCode>>('/v1/k8s/cluster'),
  getCluster: get<OfCluster, WithCluster & ClusterRefused<'PROJECT_NOT_FOUND'>>('/v1/k8s/cluster/{cluster_id}'),
  getClusterList: get<
    ClusterListQuery,
    { cluster_data?: { cluster_info?: ClusterInfo[]; total_count?: number } } & CustomerRefused
  >('/v1/k8s/cluster'),
  deleteCluster: del<OfCluster, { cluster_success?: object } & ClusterRefused>('/v1/k8s/cluster/{cluster_id}'),
  /** Either the version, or the name with the description; the OIDC provider goes with these two. */
  updateCluster: put<
    OfCluster & Pick<ClusterInfo, 'display_name' | 'description' | 'version' | 'oidc'>,
    WithCluster & ClusterRefused<UpdateClusterCode>
  >('/v1/k8s/cluster/{cluster_id}'),
  bindProject: put<
    OfCluster & { project_id: string },
    WithCluster & ClusterRefused<'PROJECT_NOT_FOUND' | 'CLUSTER_BLOCKED'>
  >('/v1/k8s/cluster/{cluster_id}/project'),
  changePinned: put<
    OfCluster & { ui_pinned: boolean; after_rank?: string },
    WithCluster & ClusterRefused<'CLUSTER_BLOCKED'>
  >('/v1/k8s/cluster/{cluster_id}/pin'),
  updateConfiguration: put<
    OfCluster & { name: string } & ControlPlaneChoice,
    WithCluster & ClusterRefused<UpdateConfigurationCode>
  >('/v1/k8s/cluster/{cluster_id}/configuration', unrepeatable),
  getMaintenanceWindowList: get<OfCluster, { window?: MaintenanceWindow[] } & ClusterRefused>(
    '/v1/k8s/cluster/{cluster_id}/maintenance/window',
  ),
  getDefaultMaintenanceWindow: get<
    Empty,
    { window_data?: MaintenanceWindowData; strategy?: MaintenanceStrategy } & Refused
  >('/v1/k8s/cluster/maintenance/window/default'),
  createMaintenanceWindow: post<
    OfCluster & { window: MaintenanceWindowData },
    { window?: MaintenanceWindow } & ClusterRefused<'INVALID_MAINTENANCE_WINDOW_DATA'>
  >('/v1/k8s/cluster/{cluster_id}/maintenance/window'),
  updateMaintenanceWindow: put<
    OfWindow & { window_data: MaintenanceWindowData },
    { window?: MaintenanceWindow } & ClusterRefused<'MAINTENANCE_WINDOW_NOT_FOUND' | 'INVALID_MAINTENANCE_WINDOW_DATA'>
  >('/v1/k8s/cluster/{cluster_id}/maintenance/window/{window_id}'),
  deleteMaintenanceWindow: del<OfWindow, ClusterRefused<'MAINTENANCE_WINDOW_NOT_FOUND' | 'LAST_MAINTENANCE_WINDOW'>>(
    '/v1/k8s/cluster/{cluster_id}/maintenance/window/{window_id}',
  ),
  updateMaintenanceStrategy: put<OfCluster & { strategy: MaintenanceStrategy }, ClusterRefused>(
    '/v1/k8s/cluster/{cluster_id}/maintenance/strategy',
  ),
}) {}

export type GroupConfigurationCode =
  | 'BLOCKED'
  | 'INSUFFICIENT_FUNDS'
  | 'CLUSTER_IS_RECONFIGURING'
  | 'DUPLICATE_NAME'
  | 'INVALID_NODE_CONFIG'
  | 'INVALID_NODE_COUNT'
  | 'INVALID_SSH_KEY'
export type AddWorkerGroupCode =
  | GroupConfigurationCode
  | 'INVALID_LABEL_DATA'
  | 'INVALID_TAINT_DATA'
  | 'WORKER_GROUP_LIMIT_EXCEEDED'

export class WorkerGroupServiceHttpClient extends defineService(
  'zorun.k8s.v1.workerGroup.WorkerGroupServiceHttpClient',
  {
    addWorkerGroup: post<OfCluster & { worker_group: NewWorkerGroup }, WithGroup & ClusterRefused<AddWorkerGroupCode>>(
      '/v1/k8s/worker/{cluster_id}',
    ),
    deleteWorkerGroup: del<OfGroup, { success?: object } & GroupRefused<'LAST_WORKER_GROUP'>>(
      '/v1/k8s/worker/{cluster_id}/{id}',
    ),
    updateWorkerGroupConfiguration: put<
      OfGroup & { configuration: WorkerGroupConfiguration },
      WithGroup & GroupRefused<GroupConfigurationCode>
    >('/v1/k8s/worker/{cluster_id}/{id}/configuration', unrepeatable),
    updateWorkerGroupLabels: put<
      OfGroup & { label_config: LabelsConfiguration },
      WithGroup & GroupRefused<'CLUSTER_IS_RECONFIGURING' | 'INVALID_LABEL_DATA'>
    >('/v1/k8s/worker/{cluster_id}/{id}/labels'),
    getWorkerGroupLabelsBlacklist: get<Empty, { key?: string[] } & Refused>('/v1/k8s/worker/labels-blacklist'),
    updateWorkerGroupTaints: put<
      OfGroup & { taint_config: TaintsConfiguration },
      WithGroup & GroupRefused<'CLUSTER_IS_RECONFIGURING' | 'INVALID_TAINT_DATA'>
    >('/v1/k8s/worker/{cluster_id}/{id}/taints'),
    updateWorkerGroupAutohealing: put<
      OfGroup & { autohealing_config: AutohealingConfiguration },
      WithGroup & GroupRefused<'BLOCKED' | 'CLUSTER_IS_RECONFIGURING'>
    >('/v1/k8s/worker/{cluster_id}/{id}/autohealing'),
    getWorkerGroupList: get<OfCluster, { group?: WorkerGroup[] } & ClusterRefused>('/v1/k8s/worker/{cluster_id}'),
    /** Another node takes its place. */
    deleteNode: del<OfNode, { node_success?: object } & GroupRefused>(
      '/v1/k8s/worker/{cluster_id}/{id}/{node_id}',
      unrepeatable,
    ),
    rebootNode: post<OfNode, WithGroup & GroupRefused<'BLOCKED' | 'NODE_UNAVAILABLE'>>(
      '/v1/k8s/worker/{cluster_id}/{id}/{node_id}/reboot',
    ),
  },
) {}

type InRegion = { region: string }
type SettingsReply = { configurator_settings?: ConfiguratorSettings } & Refused<
  'TEMPORARILY_UNAVAILABLE' | 'UNAVAILABLE_FOR_REGION'
>
type PriceReply = { success?: Price } & Refused

export class ConfiguratorServiceHttpClient extends defineService(
  'zorun.k8s.v1.configurator.ConfiguratorServiceHttpClient',
  {
    getRegionList: get<Empty, { region_info?: K8sRegion[] }>('/v1/k8s/configurator/region-list'),
    getVersions: get<{ strategy?: MaintenanceStrategy }, { version_data?: VersionData } & ClusterRefused>(
      '/v1/k8s/configurator/versions',
    ),
    getConfigurationPrices: get<Empty, { configuration?: ({ name: string } & Price)[] }>(
      '/v1/k8s/configurator/configuration-prices',
    ),
    getConfigurationList: get<Empty, { configuration?: ControlPlaneConfiguration[] }>(
      '/v1/k8s/configurator/configuration-list',
    ),
    getWorkerGroupConfiguration: get<InRegion, SettingsReply>('/v1/k8s/configurator/worker-group-configuration'),
    /** The price of one worker node. */
    getCalculation: get<InRegion & { params: { cpu_count: number; memory: number; nvme_size: number } }, PriceReply>(
      '/v1/k8s/configurator/calculation',
      aboutMoney,
    ),
    getControlPlaneConfiguration: get<InRegion, SettingsReply>('/v1/k8s/configurator/control-plane-configuration'),
    getControlPlaneCalculation: get<
      InRegion & { configuration_name: string; params: { cpu_count: number; memory: number } },
      PriceReply
    >('/v1/k8s/configurator/control-plane-calculation', aboutMoney),
    getControlPlaneConfigurationPresetList: get<InRegion, { preset?: ControlPlanePreset[] }>(
      '/v1/k8s/configurator/preset/control-plane',
    ),
    getWorkerGroupConfigurationPresetList: get<InRegion, { preset?: WorkerGroupPreset[] }>(
      '/v1/k8s/configurator/preset/worker-group',
    ),
  },
) {}

export type ClusterStatsQuery = OfCluster & { period: StatisticPeriod }
export type GroupStatsQuery = ClusterStatsQuery & { worker_group_id: string }
/** The first series is the one to show. */
export type ControlPlaneStats = { response_info?: { data?: K8sSeries[] } } & ClusterRefused

export class StatisticServiceHttpClient extends defineService('zorun.k8s.v1.statistic.StatisticServiceHttpClient', {
  getCpuControlPlane: get<ClusterStatsQuery, ControlPlaneStats>('/v1/k8s/statistic/{cluster_id}/cpu'),
  getCpuWorkerGroup: get<GroupStatsQuery, { cpu_worker_group_info?: WorkerGroupSeries } & GroupRefused>(
    '/v1/k8s/statistic/{cluster_id}/{worker_group_id}/cpu',
  ),
  getMemoryControlPlane: get<ClusterStatsQuery, ControlPlaneStats>('/v1/k8s/statistic/{cluster_id}/memory'),
  getMemoryWorkerGroup: get<GroupStatsQuery, { memory_worker_group_info?: WorkerGroupSeries } & GroupRefused>(
    '/v1/k8s/statistic/{cluster_id}/{worker_group_id}/memory',
  ),
  getDiskUsageControlPlane: get<ClusterStatsQuery, ControlPlaneStats>('/v1/k8s/statistic/{cluster_id}/disk-usage'),
  getDiskUsageWorkerGroup: get<GroupStatsQuery, { disk_usage_worker_group_info?: WorkerGroupSeries } & GroupRefused>(
    '/v1/k8s/statistic/{cluster_id}/{worker_group_id}/disk-usage',
  ),
  getPodsStatus: get<ClusterStatsQuery, { data?: PodsStatusSeries[] }>('/v1/k8s/statistic/{cluster_id}/pods-status'),
  getRestartCount: get<ClusterStatsQuery, { data?: RestartCountSeries[] }>(
    '/v1/k8s/statistic/{cluster_id}/restart-count',
  ),
  getWorkload: get<ClusterStatsQuery, { data?: { namespace?: string }[] }>('/v1/k8s/statistic/{cluster_id}/workload'),
}) {}

export type OfAddon = OfCluster & { name: string }

export class AddonServiceHttpClient extends defineService('zorun.k8s.v1.addon.AddonServiceHttpClient', {
  getAvailableAddons: get<OfCluster, { addon?: AddonInfo[] } & CustomerRefused>('/v1/k8s/addon'),
  installAddon: put<OfAddon, ClusterRefused<'CANNOT_INSTALL_PREINSTALLED'>>('/v1/k8s/addon/{cluster_id}/{name}'),
  deleteAddon: del<OfAddon, ClusterRefused<'CANNOT_DELETE_PREINSTALLED'>>('/v1/k8s/addon/{cluster_id}/{name}'),
}) {}

export class CustomerServiceHttpClient extends defineService('zorun.k8s.v1.customer.CustomerServiceHttpClient', {
  getCustomerLimits: get<Empty, { limit_info?: Partial<K8sLimits> } & CustomerRefused>('/v1/k8s/customer/limits'),
}) {}

export class ServiceServiceHttpClient extends defineService('zorun.k8s.v1.service.ServiceServiceHttpClient', {
  getStatus: get<Empty, K8sServiceStatus>('/v1/k8s/service/status'),
}) {}
