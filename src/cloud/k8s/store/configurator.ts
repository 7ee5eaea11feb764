/** The store's part that knows what can be ordered, and at what price. Queries answer from what has been loaded. */
import { computed } from 'vue'
import { CLOUD_REGION } from '@/core/constants'
import { unlessRefused } from '@/core/errors/refusals'
import type {
  ClusterInfo,
  ConfiguratorSettings,
  ControlPlaneChoice,
  K8sRegion,
  MaintenanceStrategy,
  MasterNodeConfig,
  Price,
  RangeSetting,
  WorkerGroupConfiguration,
  WorkerNodeConfig,
} from '@/service-definitions/k8s.v1'
import type { RequestOptions } from '@/service-definitions/request'
import type { Topic } from '@/session/topicStore'
import { priceIn } from '@/uikit/text/prices'
import type { K8sApi } from './requests'

const priceOf = (offer: Price): Price => ({
  price_day: priceIn(offer, 'price_day'),
  price_month: priceIn(offer, 'price_month'),
})
const priced = <Preset extends Price>(preset: Preset): Preset => ({ ...preset, ...priceOf(preset) })
const leastOf = (setting?: RangeSetting) => setting?.available_range?.min ?? setting?.range?.min ?? 0

export function defineConfigurator(topic: Topic, { configurator }: K8sApi) {
  const regions = topic.resource<{ region_info?: K8sRegion[] }>({
    empty: () => ({}),
    read: (options) => configurator.getRegionList({}, { ...options, refusesEmpty: true }),
  })
  async function getDefaultRegion() {
    const { region_info = [] } = await regions.ensure()
    return (region_info.find(({ available }) => available) ?? region_info[0])?.id ?? CLOUD_REGION
  }

  const versions = topic.resource({
    empty: () => undefined,
    keepsDataBetweenKeys: true,
    read: (options, query: { strategy?: MaintenanceStrategy }) =>
      unlessRefused(configurator.getVersions(query, options)),
  })
  const masters = topic.resource({
    empty: () => undefined,
    read: async (options) =>
      (await configurator.getConfigurationList({}, { ...options, refusesEmpty: true })).configuration,
  })

  /** A resource that holds the data of the region asked for last. */
  function regional<Data>(read: (query: { region: string }, options: RequestOptions) => Promise<Data | undefined>) {
    const resource = topic.resource<Data | undefined, string>({
      empty: () => undefined,
      keepsDataBetweenKeys: true,
      read: async (options, region) => read({ region: region || (await getDefaultRegion()) }, options),
    })
    return { resource, load: (query?: { region?: string }) => resource.ensureFresh(query?.region ?? '') }
  }
  const masterSettings = regional<ConfiguratorSettings>(
    async (...request) =>
      (await unlessRefused(configurator.getControlPlaneConfiguration(...request))).configurator_settings,
  )
  const groupSettings = regional<ConfiguratorSettings>(
    async (...request) =>
      (await unlessRefused(configurator.getWorkerGroupConfiguration(...request))).configurator_settings,
  )
  const masterPresets = regional(async (...request) =>
    (await configurator.getControlPlaneConfigurationPresetList(...request)).preset?.map(priced),
  )
  const groupPresets = regional(
    async (...request) =>
      (await configurator.getWorkerGroupConfigurationPresetList(...request)).preset?.map(priced) ?? [],
  )

  const getControlPlanePresetList = (configuration?: string) =>
    (masterPresets.resource.data ?? []).filter(({ configuration_name }) => configuration_name === configuration)
  const getControlPlanePreset = (configuration?: string, preset?: string) =>
    getControlPlanePresetList(configuration).find(({ name }) => name === preset)
  /** The smallest preset. */
  const getControlPlaneDefaultPreset = (configuration?: string) =>
    getControlPlanePresetList(configuration)
      .sort((a, b) => (a.cpu_count ?? 0) - (b.cpu_count ?? 0))
      .at(0)

  function getControlPlaneNodeConfigMin(): Required<MasterNodeConfig> {
    const { cpu_settings, memory_settings } = masterSettings.resource.data ?? {}
    return { cpu: leastOf(cpu_settings), memory_mb: leastOf(memory_settings) }
  }

  function getControlPlaneNodeConfig(
    configuration: string | undefined,
    choice: ControlPlaneChoice,
  ): Required<MasterNodeConfig> {
    const min = getControlPlaneNodeConfigMin()
    const preset = getControlPlanePreset(configuration, choice.control_plane_configuration_preset_name)
    const node = preset ? { cpu: preset.cpu_count, memory_mb: preset.memory_mb } : choice.control_plane_node_config
    return { cpu: node?.cpu ?? min.cpu, memory_mb: node?.memory_mb ?? min.memory_mb }
  }

  /** The choice that the cluster has now. */
  function getControlPlaneConfigurationData(cluster: ClusterInfo): ControlPlaneChoice {
    const { name: configuration, node_config_info } = cluster.configuration_info ?? {}
    // A preset that is no longer on sale: the nodes keep their size.
    const node = cluster.control_plane_node_config ?? node_config_info
    const preset = getControlPlanePreset(configuration, cluster.control_plane_configuration_preset_name)
    if (!preset && node) return { control_plane_node_config: { cpu: node.cpu, memory_mb: node.memory_mb } }
    return { control_plane_configuration_preset_name: (preset ?? getControlPlaneDefaultPreset(configuration))?.name }
  }

  async function getControlPlanePrice(
    configuration: string | undefined,
    choice: ControlPlaneChoice,
    region?: string,
    options?: RequestOptions,
  ) {
    const preset = getControlPlanePreset(configuration, choice.control_plane_configuration_preset_name)
    if (preset) return priceOf(preset)
    if (!configuration || !choice.control_plane_node_config) return undefined
    const { cpu, memory_mb } = getControlPlaneNodeConfig(configuration, choice)
    const request = {
      configuration_name: configuration,
      params: { cpu_count: cpu, memory: memory_mb },
      region: region || (await getDefaultRegion()),
    }
    const { success } = await unlessRefused(configurator.getControlPlaneCalculation(request, options))
    return success && priceOf(success)
  }

  const getWorkerGroupPreset = (preset?: string) => groupPresets.resource.data?.find(({ name }) => name === preset)

  function getWorkerGroupNodeConfig(group?: WorkerGroupConfiguration): Required<WorkerNodeConfig> | undefined {
    const preset = getWorkerGroupPreset(group?.worker_group_configuration_preset_name)
    const node = preset
      ? { cpu: preset.cpu_count, memory_mb: preset.memory_mb, nvme_size: preset.nvme_mb }
      : group?.worker_group_node_config
    return node && { cpu: node.cpu ?? 0, memory_mb: node.memory_mb ?? 0, nvme_size: node.nvme_size ?? 0 }
  }

  /** The price of one node. */
  async function getWorkerGroupPrice(group?: WorkerGroupConfiguration, region?: string, options?: RequestOptions) {
    const preset = getWorkerGroupPreset(group?.worker_group_configuration_preset_name)
    if (preset) return priceOf(preset)
    const node = getWorkerGroupNodeConfig(group)
    if (!node) return undefined
    const params = { cpu_count: node.cpu, memory: node.memory_mb, nvme_size: node.nvme_size }
    const request = { params, region: region || (await getDefaultRegion()) }
    const { success } = await unlessRefused(configurator.getCalculation(request, options))
    return success && priceOf(success)
  }

  return {
    regions: computed(() => regions.data),
    versions: computed(() => versions.data),
    configurations: computed(() => ({
      master: { list: masters.data, settings: masterSettings.resource.data },
      group: groupSettings.resource.data,
      groupPresets: groupPresets.resource.data,
    })),
    getRegions: () => regions.load(),
    getDefaultRegion,
    getVersions: (query: { strategy?: MaintenanceStrategy } = {}) => versions.load(query),
    getControlPlaneConfigurations: () => masters.load(),
    getControlPlaneConfiguratorSettings: masterSettings.load,
    getControlPlanePresets: masterPresets.load,
    getWorkerGroupConfigurations: groupSettings.load,
    getWorkerGroupPresets: groupPresets.load,
    getClusterConfiguration: (configuration?: string) => masters.data?.find(({ name }) => name === configuration),
    getControlPlanePresetList,
    getControlPlanePreset,
    getControlPlaneDefaultPreset,
    getControlPlaneNodeConfigMin,
    getControlPlaneNodeConfig,
    getControlPlaneConfigurationData,
    getControlPlanePrice,
    getWorkerGroupPreset,
    getWorkerGroupNodeConfig,
    getWorkerGroupPrice,
  }
}
