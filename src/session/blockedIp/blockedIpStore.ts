import { computed } from 'vue'
import { attempt } from '@/core/changes/outcome'
import { createServiceClient } from '@/core/transport/clients'
import { accept } from '@/core/errors/refusals'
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
  const info = topic.resource<ReturnType<typeof toInfo> | undefined>({
    empty: () => undefined,
    read: async (options) => toInfo((await service.getBlockedIpInfo({}, options)).service),
  })
  const blockedIpInfo = computed(() => info.data)
  /** A failed load keeps what was known; if nothing was, the next caller loads again. */
  const ignore = () => {}

  async function unblockIp() {
    const types: ServiceType[] = []
    if (blockedIpInfo.value?.canUnblockHosting) types.push('HOSTING')
    if (blockedIpInfo.value?.canUnblockMail) types.push('MAIL')
    const send = () => accept(service.unblockIp({ service_type: types }), 'success')
    async function isAskedFor() {
      const now = await info.lookUp()
      return !now?.canUnblockHosting && !now?.canUnblockMail
    }
    await info.change(() => attempt(send, { done: isAskedFor }), {
      // Shown until the reload has brought the state, and also if that fails.
      show: (known) =>
        known && {
          ...known,
          isHostingWaiting: known.isHostingWaiting || types.includes('HOSTING'),
          isMailWaiting: known.isMailWaiting || types.includes('MAIL'),
        },
    })
    await info.refresh()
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
    ensureBlockedIpInfo: () => info.ensure().then(ignore, ignore),
    reload: () => info.load().then(ignore, ignore),
    unblockIp,
  }
})
