/** Where clusters stand, in which sizes and versions they are sold, and at what price. */
import type {
  ConfiguratorSettings,
  ControlPlaneChoice,
  ControlPlaneConfiguration,
  ControlPlanePreset,
  K8sLimits,
  K8sRegion,
  MaintenanceStrategy,
  MasterNodeConfig,
  RangeSetting,
  WorkerGroupConfiguration,
  WorkerGroupPreset,
  WorkerNodeConfig,
} from '@/service-definitions/k8s.v1'
import { pricesOf } from '../account'
import { regions as serverRegions } from '../tariffs'

/**
 * Sizes of memory and disks are in megabytes here; this turns gigabytes into them.
 */
const gb = 1024

export const limits: K8sLimits = {
  cluster_limit: 8,
  worker_groups_per_cluster_limit: 8,
  nodes_per_cluster_limit: 40,
  pods_per_node_limit: 110,
}

/** No servers are sold in "ru2". */
export const regions: K8sRegion[] = [
  ...serverRegions.toSorted((a, b) => a.priority! - b.priority!),
  { id: 'ru2', name: 'Россия, Москва', name_en: 'Russia, Moscow', country: 'RU', available: true },
].map(({ id, name, name_en, country, available }) => ({ id, name, name_en, country, available }))
/**
 * A region must be both listed and available, so an unknown id is refused like a closed one.
 */
export const isOpenRegion = (id: unknown) => regions.some((region) => region.id === id && region.available)

/**
 * In neither numeric nor text order. Whoever needs the newest has to compare the parts as numbers,
 * since 1.9 is older than 1.30.
 */
const stable = ['1.29', '1.9', '1.30']
/**
 * Each channel holds all that the one before it has, and adds newer versions.
 */
const channels = { STABLE_2: stable, FAST_1: [...stable, '1.31'], NEW_0: [...stable, '1.31', '1.32'] }
/**
 * A strategy that is missing or UNDEFINED gets the versions of STABLE_2.
 */
export const versionsOf = (strategy?: MaintenanceStrategy) =>
  channels[!strategy || strategy === 'UNDEFINED' ? 'STABLE_2' : strategy]

/**
 * `master_node_count` is more than a text for display: `masterPrice` multiplies the price of a
 * node by it.
 */
export const configurations: ControlPlaneConfiguration[] = [
  {
    name: 'base',
    display_name: 'Базовый',
    display_name_en: 'Basic',
    description: 'Одна мастер-нода: для разработки и тестов.',
    description_en: 'One master node: for development and tests.',
    note: 'На время обновления API-сервер недоступен.',
    note_en: 'The API server is down during an update.',
    master_node_count: 1,
  },
  {
    name: 'ha',
    display_name: 'Отказоустойчивый',
    display_name_en: 'Fault-tolerant',
    description: 'Три мастер-ноды: для рабочих проектов.',
    description_en: 'Three master nodes: for production.',
    note: 'Обновляется без простоя.',
    note_en: 'Updates without downtime.',
    master_node_count: 3,
  },
]

/**
 * `min` is where the scale begins, `least` the smallest value that can be had. `fits` goes by
 * `least`, so one CPU is on the scale for masters but is not sold.
 */
const range = (min: number, least: number, max: number, step: number): RangeSetting => ({
  range: { min, max },
  available_range: { min: least },
  step,
})
/**
 * Has no `nvme_settings`, so the disk of a master node is neither offered nor checked.
 */
export const masterSettings: ConfiguratorSettings = {
  cpu_settings: range(1, 2, 16, 1),
  memory_settings: range(2 * gb, 4 * gb, 32 * gb, gb),
}
export const workerSettings: ConfiguratorSettings = {
  cpu_settings: range(1, 1, 32, 1),
  memory_settings: range(gb, 2 * gb, 64 * gb, gb),
  nvme_settings: range(10 * gb, 20 * gb, 500 * gb, 10 * gb),
}
/**
 * Both bounds are included. Without a setting everything fits; with one, a missing value counts as
 * 0 and falls below the least. The `!` marks hold because `range` fills in both bounds.
 */
const fits = (value = 0, setting?: RangeSetting) =>
  !setting || (value >= setting.available_range!.min! && value <= setting.range!.max!)
const isOffered = (node: WorkerNodeConfig, settings: ConfiguratorSettings) =>
  fits(node.cpu, settings.cpu_settings) &&
  fits(node.memory_mb, settings.memory_settings) &&
  fits(node.nvme_size, settings.nvme_settings)

/**
 * Picks out the two prices, so that spreading the result into a preset brings in no other field.
 */
function priceOf(month: number) {
  const { price_day, price_month } = pricesOf(month)
  return { price_day, price_month }
}
/**
 * The monthly price of one node, from which the others are derived. For "worker-2-4" it is 2 * 150
 * + 4 * 120 + 40 * 6 = 1020.
 */
const nodeMonth = ({ cpu = 0, memory_mb = 0, nvme_size = 0 }: WorkerNodeConfig) =>
  cpu * 150 + (memory_mb / gb) * 120 + (nvme_size / gb) * 6
export const workerPrice = (node: WorkerNodeConfig) => priceOf(nodeMonth(node))
/**
 * The price covers all the masters: a node with 4 CPUs and 8 GB is 1560 a month in "base" and
 * three times that, 4680, in "ha". An unknown configuration counts as one master.
 */
export const masterPrice = (configuration: string | undefined, node: MasterNodeConfig) =>
  priceOf(nodeMonth(node) * (configurations.find(({ name }) => name === configuration)?.master_node_count ?? 1))

/**
 * `nodes` goes only into the description of a preset; it limits nothing here.
 */
const sizes = {
  start: { cpu: 2, title: 'Старт', title_en: 'Start', nodes: 10 },
  standard: { cpu: 4, title: 'Стандарт', title_en: 'Standard', nodes: 30 },
  large: { cpu: 8, title: 'Максимум', title_en: 'Maximum', nodes: 100 },
}
function masterPreset(configuration_name: string, name: keyof typeof sizes): ControlPlanePreset {
  const { cpu, title, title_en, nodes } = sizes[name]
  // Two gigabytes for each CPU, so "start" has 2 CPUs and 4096 MB.
  const memory_mb = cpu * 2 * gb
  return {
    name,
    configuration_name,
    title,
    title_en,
    cpu_count: cpu,
    memory_mb,
    description: `До ${nodes} нод`,
    description_en: `Up to ${nodes} nodes`,
    ...masterPrice(configuration_name, { cpu, memory_mb }),
  }
}
/**
 * Not every size is sold with every configuration, and `controlPlaneOf` accepts only the pairs in
 * this list. The promo price is spread last to replace the reckoned one, 450 a month in place of
 * 780.
 */
export const masterPresets: ControlPlanePreset[] = [
  masterPreset('base', 'standard'),
  { ...masterPreset('base', 'start'), is_promo: true, ...priceOf(450) },
  masterPreset('ha', 'standard'),
  masterPreset('ha', 'large'),
]

/**
 * Each row is CPUs, memory and disk, the last two in gigabytes. The names are built from the first
 * two, and the seeded groups refer to them, so a changed row can leave those groups without a
 * node.
 */
export const workerPresets = [
  [2, 4, 40],
  [4, 8, 80],
  [8, 16, 160],
].map(([cpu, memory, disk]): WorkerGroupPreset => ({
  name: `worker-${cpu}-${memory}`,
  cpu_count: cpu,
  memory_mb: memory * gb,
  nvme_mb: disk * gb,
  ...workerPrice({ cpu, memory_mb: memory * gb, nvme_size: disk * gb }),
}))

/** The master node and the price of a choice; nothing for one that is not sold. */
export function controlPlaneOf(configuration: string | undefined, choice: ControlPlaneChoice) {
  const { control_plane_configuration_preset_name: name, control_plane_node_config: node } = choice
  // Both names must match: "start" exists for "base" but finds nothing for "ha".
  const preset = masterPresets.find((found) => found.configuration_name === configuration && found.name === name)
  // A preset that is found decides alone, even if the choice also carries a node.
  if (preset) return { node: { cpu: preset.cpu_count, memory_mb: preset.memory_mb }, price_day: preset.price_day! }
  // A node of one's own counts only when no preset is named. A wrong preset name is thus refused,
  // not passed over in favour of the node.
  const isSold =
    !name && node && isOffered(node, masterSettings) && configurations.some((found) => found.name === configuration)
  return isSold ? { node, price_day: masterPrice(configuration, node).price_day } : undefined
}

/** Nothing for a node that is not sold. */
export function workerNodeOf({
  worker_group_configuration_preset_name: name,
  worker_group_node_config: node,
}: WorkerGroupConfiguration) {
  // Works like `controlPlaneOf`, but worker presets don't depend on a configuration. A node of
  // one's own is returned as the same object, so `configure` stores it under two fields: replace
  // it, don't change it in place.
  const preset = workerPresets.find((found) => found.name === name)
  if (preset) return { cpu: preset.cpu_count, memory_mb: preset.memory_mb, nvme_size: preset.nvme_mb }
  return !name && node && isOffered(node, workerSettings) ? node : undefined
}

export const forbiddenLabels = ['kubernetes.io/', 'k8s.io/', 'node-role.kubernetes.io/', 'zorun-group']
