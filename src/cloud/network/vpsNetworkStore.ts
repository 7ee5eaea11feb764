import { computed } from 'vue'
import { createNamedError } from '@/core/errors/errors'
import { accept } from '@/core/errors/refusals'
import { equals } from '@/core/listLanguage'
import { createServiceClient } from '@/core/transport/clients'
import { freshReadOptions } from '@/core/transport/requestPresets'
import { NetworkServiceHttpClient, type PrivateNetwork, type VpsInfo } from '@/service-definitions/vps.v1'
import {
  NetworkServiceHttpClient as ProtectedNetworkService,
  type NetworkLimits,
  type NetworkPricing,
} from '@/service-definitions/vpsProtected.v1'
import { defineTopicStore } from '@/session/topicStore'

/** What several screens need of the servers' networks. */
export const useVpsNetworkStore = defineTopicStore('vps-network', (topic) => {
  const service = createServiceClient(NetworkServiceHttpClient)
  const account = createServiceClient(ProtectedNetworkService)

  const limits = topic.resource<NetworkLimits | undefined>({
    empty: () => undefined,
    read: (options) => account.getLimits({}, options),
  })
  const pricing = topic.resource<NetworkPricing | undefined>({
    empty: () => undefined,
    read: (options) => account.getNetworkPricing({}, options),
    showsKnownFirst: true,
  })

  /** `equals('vps_id', '')` finds the addresses of no server. Nothing when it fails: that is not "no addresses". */
  const loadNetworkInfo = (filter?: string, disableCache = false) =>
    topic.unlessLeft(service.getNetworkInfo({ filter }, { disableCache }).catch(() => undefined))

  /** With the account's private networks. Throws: unknown is not "no addresses". */
  const loadFreeAddresses = () => service.getNetworkInfo({ filter: equals('vps_id', '') }, freshReadOptions())

  const createPrivateNetwork = (region: string) =>
    accept(service.createPrivateNetwork({ region }), 'network', () => createNamedError({}))

  async function getFreePrivateNetworkIp(network: Pick<PrivateNetwork, 'id'>, server?: Pick<VpsInfo, 'id'>) {
    const reply = await service.suggestPrivateAddress({ network_id: network.id, vps_id: server?.id })
    if (!reply) throw createNamedError({})
    return reply.ip ?? ''
  }

  return {
    /** For their states, and for who has to hear of a failure. */
    resources: { pricing },
    customerNetworkLimits: computed(() => limits.data),
    networkPricing: computed(() => pricing.data),
    getCustomerNetworkLimits: () => limits.load(),
    /** When it fails, the prices stay as they were. */
    loadNetworkPricing: () => pricing.load().catch(() => undefined),
    loadNetworkInfo,
    loadFreeAddresses,
    createPrivateNetwork,
    getFreePrivateNetworkIp,
  }
})
