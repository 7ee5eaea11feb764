import { onScopeDispose, watch } from 'vue'
import { createPolling, type Polling } from '@/core/async/polling'
import { warnOfFailure } from '@/seo'
import type { Order } from '@/service-definitions/sitemapProtected.v1'
import { useSitemapStore } from '../sitemapStore'

/** One chain of polls for each running order, however it became known. A failure ends that chain until the history is read again. */
export function useOrderPolls(onEnded: (order: Order) => void) {
  const store = useSitemapStore()
  const chains = new Map<string, Polling>()

  function follow(id: string) {
    const chain = createPolling({
      ask: (options) => store.fetchOrder(id, options).catch((error: unknown) => void warnOfFailure(error)),
      until: (order) => !order,
      interval: 3000,
    })
    chains.set(id, chain)
    void chain.start()
  }
  function end(id: string) {
    chains.get(id)?.stop()
    chains.delete(id)
    const order = store.orders.get(id)
    if (order) onEnded(order)
  }

  watch(
    () => store.runningIds,
    (running) => {
      for (const id of chains.keys()) if (!running.includes(id)) end(id)
      for (const id of running) if (!chains.has(id)) follow(id)
    },
    { immediate: true },
  )
  watch(
    () => store.history.data,
    () => {
      for (const id of store.runningIds) if (chains.get(id)?.isActive === false) follow(id)
    },
  )
  onScopeDispose(() => chains.forEach((chain) => chain.stop()))
}
