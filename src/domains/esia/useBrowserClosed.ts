import { onScopeDispose } from 'vue'
import { native } from '@/core/native/native'

/** In the phone app: the customer has closed the in-app browser, where he may have confirmed something. */
export function useBrowserClosed(listener: () => void) {
  const release = native()?.browser.onSystemClosed(listener)
  if (release) onScopeDispose(release)
}
