/** Which configurations are large enough for what a server is built from. */
import type { ConfigurationParams, SoftwareInfo, VpsConfiguration } from '@/service-definitions/vps.v1'
import { VpsConfigurationGroup } from './configurations'

type Sizes = Partial<ConfigurationParams>

/** What a source asks of a configuration; a size that it doesn't name is not tested. */
export interface Need extends Sizes {
  isUnavailable?: boolean
}

export const sizeNames = ['cpu_count', 'memory', 'disk_size'] as const

export const sizesOf = ({ cpu_count = 0, memory = 0, disk_size = 0 }: Sizes = {}) => ({ cpu_count, memory, disk_size })

export const needOfSoftware = (software: SoftwareInfo): Need => ({
  ...sizesOf(software.requirements),
  isUnavailable: !software.is_available,
})

export function fits(configuration: Sizes, need: Need, mode: 'exact' | 'at-least' = 'at-least') {
  const given = sizesOf(configuration)
  const isMet = (has: number, needs = has) => (mode === 'exact' ? has === needs : has >= needs)
  return !need.isUnavailable && sizeNames.every((size) => isMet(given[size], need[size]))
}

export const haveSameSizes = (one?: Sizes, other?: Sizes) => fits(sizesOf(one), sizesOf(other), 'exact')

/** The same sizes on other processors are another one, and so is the plan that has replaced an archived one of that size. */
export const isSameConfiguration = (one: VpsConfiguration = {}, other: VpsConfiguration = {}) =>
  !one.configurable === !other.configurable &&
  (one.group || VpsConfigurationGroup.Standard) === (other.group || VpsConfigurationGroup.Standard) &&
  haveSameSizes(one, other) &&
  (one.configurable || one.id === other.id)

export const firstFitting = (offered: VpsConfiguration[], need: Need) =>
  offered.find((other) => fits(other, need, 'exact')) ?? offered.find((other) => fits(other, need))

function smallestFirst(one: Sizes, other: Sizes) {
  const [a, b] = [sizesOf(one), sizesOf(other)]
  return a.cpu_count - b.cpu_count || a.memory - b.memory || a.disk_size - b.disk_size
}

/** The fixed configurations on sale in a region and group, the smallest first. */
export const offeredConfigurations = (all: VpsConfiguration[], regionId: string, groupId: string) =>
  all
    .filter(({ available, region, group }) => available && region === regionId && group === groupId)
    .sort(smallestFirst)

/** To the back end, a custom configuration is a configurable one of the standard group. */
export const backendGroup = (group: string) =>
  group === VpsConfigurationGroup.CustomStandard ? VpsConfigurationGroup.Standard : group
