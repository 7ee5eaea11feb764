import { onScopeDispose, type Ref } from 'vue'
import { lockPageScroll } from './pageLock'

/** Where the focus was when it first went into an overlay. */
const enteredFrom = new WeakMap<Element, HTMLElement>()

/** The widget set gives the focus back to an activator only; most dialogs are opened by a flag. */
export const rememberFocus = () =>
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    const overlay = (target as Element).closest('.v-overlay')
    if (!overlay || !(relatedTarget instanceof HTMLElement)) return
    if (!overlay.contains(relatedTarget) && !enteredFrom.has(overlay)) enteredFrom.set(overlay, relatedTarget)
  })

/** The scroll strategy of the widget set's dialogs: runs while one is open. */
export function holdPage({ root }: { root: Ref<HTMLElement | undefined> }) {
  const overlay = root.value
  const release = lockPageScroll()
  onScopeDispose(() => {
    release()
    if (!overlay) return
    const { activeElement } = document
    if (activeElement === document.body || overlay.contains(activeElement))
      enteredFrom.get(overlay)?.focus({ preventScroll: true })
    enteredFrom.delete(overlay)
  })
}
