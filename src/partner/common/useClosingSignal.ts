import { onScopeDispose } from 'vue'

/** Cancels what a screen has asked for when the screen goes. */
export function useClosingSignal() {
  const requests = new AbortController()
  onScopeDispose(() => requests.abort())
  return requests.signal
}
