const listeners = new Set<() => unknown>()

function tell() {
  if (document.visibilityState === 'visible') for (const listener of listeners) listener()
}

/** Called whenever the customer comes back to this page: from another tab or window, or to a laptop that has slept. */
export function onReturn(listener: () => unknown) {
  if (!listeners.size) {
    document.addEventListener('visibilitychange', tell)
    window.addEventListener('focus', tell)
  }
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
