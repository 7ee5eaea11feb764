import { mayBeDone } from '@/core/errors/lostReply'
import type { BuySslCertificateRequest } from '@/service-definitions/domains.legacy'
import { defineTopicStore } from '@/session/topicStore'
import { buyCertificate } from '../requests'

/** "uncertain": no answer came, and the back end has no list of orders to look into. */
type Stage = 'sending' | 'ordered' | 'uncertain'

/** How far each name's paid order has come. It outlives the form: who leaves and comes back must not pay twice. */
export const usePurchaseStore = defineTopicStore('sslPurchases', (topic) => {
  const stages = topic.state((): Record<string, Stage | undefined> => ({}))

  async function buy(request: BuySslCertificateRequest) {
    const known = stages.value // of this account, should it be left meanwhile
    const { fqdn } = request.order
    const before = known[fqdn]
    known[fqdn] = 'sending'
    try {
      await buyCertificate(request)
      known[fqdn] = 'ordered'
    } catch (error) {
      known[fqdn] = mayBeDone(error) ? 'uncertain' : before
      throw error
    }
  }

  /** An order that the customer has seen accepted does not bar the next one. */
  function forgetAccepted(fqdn: string) {
    if (stages.value[fqdn] === 'ordered') stages.value[fqdn] = undefined
  }

  return { stages, buy, forgetAccepted }
})
