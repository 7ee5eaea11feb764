/** Where servers stand, and in which sizes they are sold. */
import type {
  ConfigurationParams,
  ConfiguratorSettings,
  Region,
  ResourceSettings,
  VpsConfiguration,
} from '@/service-definitions/vps.v1'
import { pricesOf } from './account'

const region = (id: string, name: string, name_en: string, short_name: string, priority: number): Region => ({
  id,
  name,
  name_en,
  short_name,
  country: id.slice(0, 2).toUpperCase(),
  available: id !== 'lv1',
  priority,
})
export const regions = [
  region('kz1', 'Казахстан, Астана', 'Kazakhstan, Astana', 'KZ-1', 2),
  region('ru1', 'Россия, Санкт-Петербург', 'Russia, Saint Petersburg', 'RU-1', 1),
  region('lv1', 'Латвия, Рига', 'Latvia, Riga', 'LV-1', 3),
]

export const configurationGroups = [
  { group: 'normal_cpu', name: 'Standard' },
  { group: 'high_cpu', name: 'High-Freq' },
]

const monthlyPrice = ({ cpu_count, memory, disk_size }: ConfigurationParams) =>
  cpu_count * 150 + (memory / 1024) * 120 + (disk_size / 1024) * 6

type Sizes = [cores: number, memoryGb: number, diskGb: number]
export const paramsOf = ([cpu_count, memory, disk]: Sizes) => ({
  cpu_count,
  memory: memory * 1024,
  disk_size: disk * 1024,
})

function fixed(region: string, group: string, sizes: Sizes): VpsConfiguration {
  const params = paramsOf(sizes)
  return {
    id: `${region}_${group}_${sizes.join('_')}`,
    name: sizes.join('/'),
    region,
    group,
    ...params,
    bandwidth_public: params.cpu_count > 2 ? 1_000 : 250,
    available: true,
    ...pricesOf(monthlyPrice(params) * (group === 'high_cpu' ? 1.5 : 1)),
  }
}
const ladder: Sizes[] = [
  [1, 1, 10],
  [2, 2, 30],
  [2, 4, 40],
  [4, 6, 80],
  [6, 12, 150],
  [8, 16, 220],
]
export const configurations = [
  ...regions.flatMap(({ id }) => ladder.map((sizes) => fixed(id, 'normal_cpu', sizes))),
  ...ladder.slice(1, 5).map((sizes) => fixed('ru1', 'high_cpu', sizes)),
]
/** For a gigabyte of an archived server's disk. */
export const archivePrices = { price_gb_per_hour: 0.0042, price_gb_per_day: 0.1, price_gb_per_month: 3 }

/** No longer on sale. */
export const archivedConfiguration = { ...fixed('ru1', 'normal_cpu', [1, 2, 15]), available: false }

export const customConfiguration = (params: ConfigurationParams, region = 'ru1'): VpsConfiguration => ({
  ...fixed(region, 'normal_cpu', [params.cpu_count, params.memory / 1024, params.disk_size / 1024]),
  id: `${region}_custom`,
  configurable: true,
  custom: true,
})

/** Sizes are chosen freely only for standard processors, and only at home. */
export const hasConfigurator = (region = 'ru1', group = 'normal_cpu') => region === 'ru1' && group === 'normal_cpu'

/** `least`: what the software, the snapshot or the server's present disk needs. */
export function configuratorSettings(least: Partial<ConfigurationParams> = {}): ConfiguratorSettings {
  const scale = (step: number, min: number, max: number, needed = 0): ResourceSettings => ({
    step,
    range: { min, max },
    available_range: { min: Math.max(min, needed), max },
  })
  return {
    cpu_settings: scale(1, 1, 16, least.cpu_count),
    memory_settings: scale(1024, 1024, 64 * 1024, least.memory),
    disk_settings: scale(5 * 1024, 10 * 1024, 500 * 1024, least.disk_size),
  }
}

/** What is sold for these wishes: whole steps within the limits, and at least a gigabyte of memory for each core. */
export function adjust(wish: ConfigurationParams, settings: ConfiguratorSettings): ConfigurationParams {
  const fit = (value: number, { step, range, available_range }: ResourceSettings) =>
    Math.min(range.max, Math.ceil(Math.max(value, available_range.min) / step) * step)
  const cpu_count = fit(wish.cpu_count, settings.cpu_settings)
  return {
    cpu_count,
    memory: fit(Math.max(wish.memory, cpu_count * 1024), settings.memory_settings),
    disk_size: fit(wish.disk_size, settings.disk_settings),
  }
}

export const isEnough = (sizes: Partial<ConfigurationParams> = {}, needed: Partial<ConfigurationParams> = {}) =>
  (['cpu_count', 'memory', 'disk_size'] as const).every((key) => (sizes[key] ?? 0) >= (needed[key] ?? 0))
