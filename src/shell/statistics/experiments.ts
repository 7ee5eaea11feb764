import { createServiceClient } from '@/core/transport/clients'
import { writeCookie } from '@/core/storage/cookies'
import { AbServiceHttpClient } from '@/service-definitions/ab.v1'
import { defineTopicStore } from '@/session/topicStore'

/** Read by the provider's other pages on this host. */
const cookie = 'ab_state'

/** Which experiments the customer takes part in. What the state means is the back end's affair. */
export const useAbStore = defineTopicStore('ab', (topic) => {
  const state = topic.resource<unknown>({
    empty: () => undefined,
    async read(options) {
      const service = createServiceClient(AbServiceHttpClient)
      return (await service.getState({}, { ...options, clientCacheable: false, retry: false })).state
    },
  })
  return {
    /** Asks once for each customer. A panel without experiments is a whole one, so failures are nobody's business. */
    async loadState() {
      if (state.data) return
      const loaded = await state.load().catch(() => undefined)
      if (loaded) void writeCookie(cookie, loaded, 365)
    },
  }
})
