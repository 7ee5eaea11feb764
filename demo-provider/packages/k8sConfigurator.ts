/** What the Kubernetes service offers, to whom, and whether it runs. */
import {
  ConfiguratorServiceHttpClient,
  CustomerServiceHttpClient,
  ServiceServiceHttpClient,
  type ConfiguratorSettings,
  type MaintenanceStrategy,
} from '@/service-definitions/k8s.v1'
import {
  configurations,
  isOpenRegion,
  limits,
  masterPresets,
  masterPrice,
  masterSettings,
  regions,
  versionsOf,
  workerPresets,
  workerPrice,
  workerSettings,
} from '../cloud/k8s/offer'
import { serviceStatus } from '../cloud/k8s/serviceStatus'
import { implement, refuse, type Call } from '../server/implement'

/**
 * Both settings getters go through this check, so a region that isOpenRegion turns down gets a
 * refusal and no settings at all.
 */
const settingsIn = (region: string, configurator_settings: ConfiguratorSettings) =>
  isOpenRegion(region) ? { configurator_settings } : refuse('UNAVAILABLE_FOR_REGION')

/**
 * Takes the node size from the raw query, under names such as params.cpu_count. The names in the
 * list must stay in the order of the destructured variables. Number turns a null into 0 and text
 * that is no number into NaN, and neither is caught here.
 */
function nodeOf({ query }: Call) {
  const [cpu, memory_mb, nvme_size] = ['cpu_count', 'memory', 'nvme_size'].map((name) =>
    Number(query.get(`params.${name}`)),
  )
  return { cpu, memory_mb, nvme_size }
}

export default [
  ...implement(ConfiguratorServiceHttpClient, {
    getRegionList: () => ({ region_info: regions }),
    getVersions({ strategy }) {
      const versions = versionsOf(strategy as MaintenanceStrategy | undefined)
      // The default is the last version in the list, so the order that versionsOf returns matters;
      // an empty list leaves the default undefined.
      return {
        version_data: { default_version: versions.at(-1), version_info: versions.map((version) => ({ version })) },
      }
    },
    // Every configuration is priced for the same node of 2 CPUs and 4096 MB, which makes the list
    // comparable. getControlPlaneCalculation prices the size that was asked for.
    getConfigurationPrices: () => ({
      configuration: configurations.map(({ name }) => ({ name, ...masterPrice(name, { cpu: 2, memory_mb: 4096 }) })),
    }),
    getConfigurationList: () => ({ configuration: configurations }),
    getWorkerGroupConfiguration: ({ region }) => settingsIn(region, workerSettings),
    getControlPlaneConfiguration: ({ region }) => settingsIn(region, masterSettings),
    getCalculation: (_, __, call) => ({ success: workerPrice(nodeOf(call)) }),
    getControlPlaneCalculation: ({ configuration_name }, _, call) => ({
      success: masterPrice(configuration_name, nodeOf(call)),
    }),
    getControlPlaneConfigurationPresetList: () => ({ preset: masterPresets }),
    getWorkerGroupConfigurationPresetList: () => ({ preset: workerPresets }),
  }),
  ...implement(CustomerServiceHttpClient, { getCustomerLimits: () => ({ limit_info: limits }) }),
  ...implement(ServiceServiceHttpClient, { getStatus: (_, world) => serviceStatus(world) }),
]
