import { onScopeDispose } from 'vue'
import { usePolling } from '@/session/usePolling'
import { missedEvents, useEmitter } from '@/shell/emitter'
import { showNotification } from '@/uikit/feedback/notifications'
import { useK8sStore } from '../store/k8sStore'
import { addonEvents, announcementOf } from './addonRules'

/** Keeps the store's add-ons true, one reload at a time, and announces what a live event has brought. */
export function useAddonNews() {
  const store = useK8sStore()
  let refreshing = false
  let queued: string | undefined
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function refresh(before = store.addons) {
    if (refreshing) return
    const event = queued
    queued = undefined
    refreshing = true
    await store.resources.addons.refresh().finally(() => (refreshing = false))
    if (isGone) return
    const message = event && announcementOf(event, before, store.addons)
    if (message) showNotification({ type: 'success', message })
    // The next event may tell of a change that this reload has brought already.
    if (queued) await refresh(message ? store.addons : before)
  }

  useEmitter().on(({ name }) => {
    if (name !== missedEvents && !addonEvents.has(name)) return
    queued = name
    void refresh()
  })
  usePolling({
    ask: () => refresh(),
    interval: 10_000,
    waitsFirst: true,
    when: () => store.addons.some(({ status }) => status === 'INSTALLING'),
  })
}
