import { computed } from 'vue'
import { createServiceClient } from '@/core/transport/clients'
import { createNamedError } from '@/core/errors/errors'
import { noCacheOptions } from '@/core/transport/requestPresets'
import {
  ServerAccessServiceHttpClient,
  type BlockedIpService,
  type ServiceType,
} from '@/service-definitions/customerProtected.v1'
import { defineTopicStore } from '../topicStore'

function toInfo(services: BlockedIpService[] = []) {
  const find = (type: ServiceType) => services.find(({ service_type }) => service_type === type)
  const [hosting, mail] = [find('HOSTING'), find('MAIL')]
  return {
    isHostingBlocked: hosting?.is_blocked ?? false,
    isMailBlocked: mail?.is_blocked ?? false,
    canUnblockHosting: hosting?.is_unblock_allowed ?? false,
    canUnblockMail: mail?.is_unblock_allowed ?? false,
    /** Asked for, and not done yet. */
    isHostingWaiting: hosting?.is_unblock_pending ?? false,
    isMailWaiting: mail?.is_unblock_pending ?? false,
  }
}

/** Whether the servers refuse the address from which the customer uses the panel. */
export const useBlockedIpStore = defineTopicStore('blockedIp', (topic) => {
  const service = createServiceClient(ServerAccessServiceHttpClient)
  const blockedIpInfo = topic.state<ReturnType<typeof toInfo> | undefined>(() => undefined)

  let loading: Promise<void> | undefined
  topic.onReset(() => (loading = undefined))

  const load = topic.loader(
    () => service.getBlockedIpInfo({}, noCacheOptions()).catch(() => undefined),
    (reply) => {
      if (reply) blockedIpInfo.value = toInfo(reply.service)
      else loading = undefined // what was known stays, and the next to ask tries again
    },
  )
  const reload = () => (loading = load())

  async function unblockIp() {
    const types: ServiceType[] = []
    if (blockedIpInfo.value?.canUnblockHosting) types.push('HOSTING')
    if (blockedIpInfo.value?.canUnblockMail) types.push('MAIL')
    const { success, error } = await service.unblockIp({ service_type: types })
    if (!success) throw createNamedError({ name: 'BlockedIpStore.UnblockIpError', code: error?.code })
    // Holds until the reload tells more, and after one that fails.
    const info = blockedIpInfo.value
    if (info) {
      info.isHostingWaiting ||= types.includes('HOSTING')
      info.isMailWaiting ||= types.includes('MAIL')
    }
    await reload()
  }

  return {
    blockedIpInfo,
    canUnblockSomething: computed(
      () => (blockedIpInfo.value?.canUnblockHosting || blockedIpInfo.value?.canUnblockMail) ?? false,
    ),
    isHostingUnblockedOrPending: computed(
      () => !blockedIpInfo.value?.isHostingBlocked || blockedIpInfo.value.isHostingWaiting,
    ),
    isMailUnblockedOrPending: computed(() => !blockedIpInfo.value?.isMailBlocked || blockedIpInfo.value.isMailWaiting),
    ensureBlockedIpInfo: () => loading ?? reload(),
    reload,
    unblockIp,
  }
})
