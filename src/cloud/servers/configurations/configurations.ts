import type {
  ConfigurationParams,
  ConfiguratorSettings,
  ResourceSettings,
  VpsConfiguration,
} from '@/service-definitions/vps.v1'

export enum VpsConfigurationGroup {
  Standard = 'normal_cpu',
  HiCPU = 'high_cpu',
  CustomStandard = 'custom__normal_cpu',
}

/** The id of the configuration that the sliders make. The back end knows no such id. */
export const CUSTOM_CONFIGURATION_ID = 'vps-configurator'

/** No longer on sale. */
export const isVpsConfigurationArchived = (configuration?: VpsConfiguration) =>
  !configuration?.custom && !configuration?.available

/** "2/2/30": cores, and gigabytes of memory and disk. A plan's name in the statistics. */
export function getSpecsInfo({ cpu_count, memory, disk_size }: VpsConfiguration = {}) {
  if (!cpu_count || !memory || !disk_size) return ''
  return [cpu_count, Math.round(memory / 1024), Math.round(disk_size / 1024)].join('/')
}

/** The nearest step of a slider that is allowed and not below the value; without a value, the lowest. */
function fitToSettings({ step, range, available_range }: ResourceSettings, value = 0) {
  const wanted = Math.max(value, range.min, available_range?.min ?? 0)
  const onStep = step ? range.min + Math.ceil((wanted - range.min) / step) * step : wanted
  return Math.min(onStep, available_range?.max || range.max)
}

/** Where the sliders stand for these sizes. */
export const fitToSliders = (settings: ConfiguratorSettings, wanted: Partial<ConfigurationParams> = {}) => ({
  cpu_count: fitToSettings(settings.cpu_settings, wanted.cpu_count),
  memory: fitToSettings(settings.memory_settings, wanted.memory),
  disk_size: fitToSettings(settings.disk_settings, wanted.disk_size),
})
