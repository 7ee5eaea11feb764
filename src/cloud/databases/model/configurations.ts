/** Reading the ready-made sizes in which databases are sold. */
import type { Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { DatabaseConfigurationInfo, DatabaseEngine } from '@/service-definitions/cloudDatabase.v1'
import { engineKeyOf, enginePartOf, engines, toResources } from './engines'
import { getDatabaseServiceResources } from './service'

export const getDatabaseConfigurationInfo = (configuration: ServiceConfiguration) =>
  enginePartOf<DatabaseConfigurationInfo>(configuration)
export const getDatabaseConfigurationResources = (configuration: ServiceConfiguration) =>
  toResources(getDatabaseConfigurationInfo(configuration))
export const getDatabaseConfigurationDiskSize = (configuration: ServiceConfiguration) =>
  getDatabaseConfigurationResources(configuration).diskSize
export const getDatabaseConfigurationVersion = (configuration: ServiceConfiguration) =>
  getDatabaseConfigurationInfo(configuration).version ?? ''

/** The configurations of one engine; without `engine`, of both. */
export const filterDatabaseConfigurations = (all: ServiceConfiguration[] = [], engine?: DatabaseEngine) =>
  all.filter((configuration) => engineKeyOf(configuration, engine))

export const cheapestFirst = (configurations: ServiceConfiguration[]) =>
  [...configurations].sort((a, b) => (a.price_day ?? 0) - (b.price_day ?? 0))

/** Recommended is the second cheapest of each version. */
export function getBestChoiceConfigurationIds(configurations: ServiceConfiguration[]) {
  const sorted = cheapestFirst(filterDatabaseConfigurations(configurations))
  const keys = new Set(sorted.map((configuration) => engineKeyOf(configuration)))
  return new Set([...keys].flatMap((key) => sorted.filter((other) => engineKeyOf(other) === key)[1]?.id || []))
}

/** What a running service can be moved to: its own version in its own region. */
export const configurationsFor = (service: Service, all: ServiceConfiguration[]) =>
  cheapestFirst(all.filter((other) => engineKeyOf(other) === engineKeyOf(service) && other.region === service.region))

/** A disk only grows. */
export const isUpgradeOf = (service: Service, configuration: ServiceConfiguration) =>
  configuration.id !== service.configuration_id &&
  getDatabaseConfigurationDiskSize(configuration) > getDatabaseServiceResources(service).diskSize

export interface DatabaseTypeOption {
  label: string
  /** The version. */
  value: string
  icon: string
}

/** The versions of an engine that can be ordered, in descending order of their texts. */
export function typeOptionsOf(engine: DatabaseEngine, all: ServiceConfiguration[]) {
  const { name, logo } = engines[engine]
  const options = new Map<string, DatabaseTypeOption>()
  for (const configuration of filterDatabaseConfigurations(all, engine)) {
    const { version = '', display_version = '' } = getDatabaseConfigurationInfo(configuration)
    const label = `${name} ${display_version}`
    if (!options.has(label)) options.set(label, { label, value: version, icon: logo })
  }
  return [...options.values()].sort((a, b) => Number(a.value < b.value) - Number(a.value > b.value))
}
