import { createServiceClient } from '@/core/transport/clients'
import { writeCookie } from '@/core/storage/cookies'
import { AbServiceHttpClient } from '@/service-definitions/ab.v1'
import { defineTopicStore } from '@/session/topicStore'

/** Read by the provider's other pages on this host. */
const cookie = 'ab_state'

/** Which experiments the customer takes part in. What the state means is the back end's affair. */
export const useAbStore = defineTopicStore('ab', (topic) => {
  const state = topic.state<unknown>(() => undefined)
  const load = topic.loader(
    () => createServiceClient(AbServiceHttpClient).getState({}, { clientCacheable: false, retry: false }),
    (reply) => {
      if (!reply.state) return
      state.value = reply.state
      void writeCookie(cookie, reply.state, 365)
    },
  )
  return {
    /** Asks once for each customer. A panel without experiments is a whole one, so failures are nobody's business. */
    loadState: () => (state.value ? Promise.resolve() : load().catch(() => {})),
  }
})
