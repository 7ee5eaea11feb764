/*
 * Polls every running order through the store and reports each one that stops running.
 */
import { onScopeDispose, watch } from 'vue'
import { createPolling, type Polling } from '@/core/async/polling'
import type { Order } from '@/service-definitions/sitemapProtected.v1'
import { useSitemapStore } from '../sitemapStore'

/** One chain of polls for each running order, however it became known. */
export function useOrderPolls(onEnded: (order: Order) => void) {
  const store = useSitemapStore()
  const chains = new Map<string, Polling>()

  function follow(id: string) {
    const chain = createPolling({
      ask: (options) => store.fetchOrder(id, options),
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

  // Ended chains are closed before new ones start. `immediate` picks up orders that were already
  // running.
  watch(
    () => store.runningIds,
    (running) => {
      for (const id of chains.keys()) if (!running.includes(id)) end(id)
      for (const id of running) if (!chains.has(id)) follow(id)
    },
    { immediate: true },
  )
  // Leaving the scope only stops the polls; `onEnded` is not called, as the orders may still be
  // running.
  onScopeDispose(() => chains.forEach((chain) => chain.stop()))
}
