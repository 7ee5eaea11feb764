import type { Directive, DirectiveBinding } from 'vue'

type Handler = (event: MouseEvent) => void
export type ClickOutsideValue =
  | Handler
  | {
      handler: Handler
      /** A click counts only while this returns true. */
      closeConditional?: (event: MouseEvent) => boolean
      /** Elements that count as inside too. */
      include?: () => HTMLElement[]
    }

interface Owned {
  binding: DirectiveBinding<ClickOutsideValue>
  release(): void
}
/** Two components may watch the same element; each has its own entry. */
const owners = new WeakMap<HTMLElement, Map<number, Owned>>()

const ownerOf = (binding: DirectiveBinding) => binding.instance?.$.uid ?? -1

function watchClicks(element: HTMLElement, owned: Owned) {
  const options = () => {
    const { value } = owned.binding
    return typeof value === 'function' ? { handler: value } : value
  }
  const allows = (event: MouseEvent) => options().closeConditional?.(event) ?? true
  const isOutside = (event: MouseEvent) =>
    allows(event) &&
    ![element, ...(options().include?.() ?? [])].some((inside) => inside.contains(event.target as Node))

  // A press inside that ends outside, such as selecting text, is no click outside.
  let pressedOutside = false
  const onPress = (event: MouseEvent) => void (pressedOutside = isOutside(event))
  const onClick = (event: MouseEvent) => {
    if (!pressedOutside || !isOutside(event)) return
    // After the click's own handlers: one of them may be what opened the element.
    setTimeout(() => allows(event) && options().handler(event))
  }
  document.addEventListener('mousedown', onPress, true)
  document.addEventListener('click', onClick, true)
  owned.release = () => {
    document.removeEventListener('mousedown', onPress, true)
    document.removeEventListener('click', onClick, true)
  }
}

export const vClickOutside: Directive<HTMLElement, ClickOutsideValue> = {
  mounted(element, binding) {
    const owned: Owned = { binding, release: () => {} }
    watchClicks(element, owned)
    owners.set(element, (owners.get(element) ?? new Map()).set(ownerOf(binding), owned))
  },
  updated(element, binding) {
    const owned = owners.get(element)?.get(ownerOf(binding))
    if (owned) owned.binding = binding
  },
  beforeUnmount(element, binding) {
    owners.get(element)?.get(ownerOf(binding))?.release()
    owners.get(element)?.delete(ownerOf(binding))
  },
}
