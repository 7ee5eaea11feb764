import { computed } from 'vue'
import { useRegionStore } from '@/cloud/console'
import { accept } from '@/core/errors/refusals'
import { createServiceClient } from '@/core/transport/clients'
import { spareOptions } from '@/core/transport/requestPresets'
import {
  ManageServiceHttpClient,
  MarketplaceServiceHttpClient,
  SshKeyServiceHttpClient,
  type ConfigurationGroup,
  type Region,
  type SoftwareInfo,
  type SshKey,
  type VpsConfiguration,
  type VpsInfo,
} from '@/service-definitions/vps.v1'
import { VpsServiceHttpClient } from '@/service-definitions/vpsProtected.v1'
import { defineTopicStore } from '@/session/topicStore'
import { toSoftwareEntries, type SoftwareEntry } from './marketplace/software'
import type { ServerAccessInfo, VpsCreateViewData, VpsSoftwareReinstallViewData } from './order/handOvers'
import { placeholderServer, toCreateRequest, type CreateVpsInput } from './order/serverOrder'

/** Everything that an order for a server is made of. */
export const useVpsStore = defineTopicStore('vps', (topic) => {
  const manage = createServiceClient(ManageServiceHttpClient)
  const marketplace = createServiceClient(MarketplaceServiceHttpClient)
  const regionStore = useRegionStore()

  const software = topic.resource({
    empty: (): SoftwareEntry[] => [],
    read: async (options) => toSoftwareEntries((await marketplace.getSoftwareList({}, options)).software ?? []),
  })
  const keys = topic.resource({
    empty: (): SshKey[] => [],
    read: async (options) => (await createServiceClient(SshKeyServiceHttpClient).getAll({}, options)).keys ?? [],
  })
  const offer = topic.resource<{ configurations?: VpsConfiguration[]; configuration_groups?: ConfigurationGroup[] }>({
    empty: () => ({}),
    read: (options) => manage.getAvailableConfiguration({}, { ...options, share: true }),
  })

  async function getSoftwareInfo(name: string, version: string): Promise<SoftwareInfo> {
    return (await marketplace.getSoftwareInfo({ name, version })).software ?? {}
  }

  async function reserveVpsSubdomain() {
    const reply = manage.reserveVpsSubdomain({})
    return accept(
      reply.then(({ vps_subdomain }) => ({ name: vps_subdomain || undefined })), // an empty name is none
      'name',
    )
  }

  /** Gives the reply as it is: its refusal tells which sum is missing and which fields are wrong. */
  const createVps = (input: CreateVpsInput) => manage.createVps(toCreateRequest(input))

  /** Undefined when it fails. */
  const loadArchivedVpsPricing = () =>
    createServiceClient(VpsServiceHttpClient)
      .getArchivedVpsPricing({}, spareOptions())
      .catch(() => undefined)

  const fakeVpsList = topic.state((): VpsInfo[] => [])

  function createFakeVps(fields?: Partial<VpsInfo>) {
    const placeholder = placeholderServer(fields)
    fakeVpsList.value.push(placeholder)
    return placeholder
  }

  const unset = <Value>() => topic.state((): Value | undefined => undefined)

  return {
    /** For their states and their changes; what they hold is named below. */
    resources: { software, keys, offer },
    softwareList: computed(() => software.data),
    sshKeys: computed(() => keys.data),
    configurations: computed(() => offer.data.configurations ?? []),
    configurationGroups: computed(() => offer.data.configuration_groups ?? []),
    loadSoftwareList: () => software.load(),
    loadSshKeys: () => keys.load(),
    loadConfigurations: () => offer.load(),

    regions: computed(() => regionStore.regions.data),
    defaultRegionId: computed(() => regionStore.defaultRegionId),
    loadRegions: () => regionStore.regions.load(),
    getAvailableRegionList: () => regionStore.availableRegions,
    findRegionById: regionStore.findRegionById,
    getVpsRegionInfo: (id?: string): Partial<Region> => regionStore.findRegionById(id) ?? {},

    getSoftwareInfo,
    reserveVpsSubdomain,
    createVps,
    loadArchivedVpsPricing,

    fakeVpsList,
    createFakeVps,
    removeFakeVps: (id: string) => void (fakeVpsList.value = fakeVpsList.value.filter((other) => other.id !== id)),
    /** Only the list tells: a placeholder's record looks like a real one. */
    isFakeVps: (server?: Pick<VpsInfo, 'id'>) => fakeVpsList.value.some(({ id }) => id === server?.id),

    vpsCreateViewData: unset<VpsCreateViewData>(),
    vpsSoftwareReinstallViewData: unset<VpsSoftwareReinstallViewData>(),
    newServerAccessInfo: unset<ServerAccessInfo>(),
  }
})
