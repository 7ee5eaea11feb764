const listeners = new Set<() => unknown>()

function tell() {
  if (document.visibilityState === 'visible' && navigator.onLine) for (const listener of listeners) listener()
}

/** Called whenever the customer comes back to this page: from another tab or window, or to a laptop that has slept. */
export function onReturn(listener: () => unknown) {
  if (!listeners.size) {
    document.addEventListener('visibilitychange', tell)
    window.addEventListener('focus', tell)
    window.addEventListener('online', tell) // a laptop wakes before its network does
  }
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
