import { getCurrentInstance, onActivated, watch, type Ref } from 'vue'
import { ports } from '@/core/ports'

/** By the place in the browser's history and the list's component. */
const views = new Map<string, unknown[]>()
/** From the browser's arrow to the next press: a dialog that is opened later starts anew. */
let isReturning = false

let isWatching = false
function watchReturns() {
  if (isWatching) return
  isWatching = true
  ports.onCustomerLeft(() => views.clear())
  // First of all listeners: in Safari the page is there before the last one has heard of it.
  addEventListener('popstate', () => (isReturning = true), { capture: true })
  for (const press of ['pointerdown', 'keydown'])
    addEventListener(press, () => (isReturning = false), { capture: true, passive: true })
}

/** The browser's arrows lead back to a list as the customer left it; a page that is opened anew shows all of it. */
export function rememberView(...parts: Ref[]) {
  const list = getCurrentInstance()
  if (!list) return
  watchReturns()
  const place = () =>
    [(history.state as { position?: number } | null)?.position, list.type.__name, String(list.vnode.key)].join()
  if (isReturning) views.get(place())?.forEach((value, index) => (parts[index]!.value = value))
  const keep = () => {
    const values: unknown[] = parts.map(({ value }) => value as unknown)
    views.set(place(), values)
  }
  keep()
  watch(parts, keep)
  onActivated(keep)
}
