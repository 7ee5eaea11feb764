/*
 * Calls a handler when an element enters or leaves the viewport, or another root named in the
 * options. `owners` maps each element to observers keyed by the uid of the component that bound
 * the directive, so `start` and `stop` touch just that component's observer. An update replaces a
 * live observer, after which the next report counts as the first again.
 */
import type { DirectiveBinding, ObjectDirective } from 'vue'

type Handler = (isIntersecting: boolean, entries: IntersectionObserverEntry[], observer: IntersectionObserver) => void
type IntersectValue = Handler | { handler: Handler; options?: IntersectionObserverInit }

/** Two components may watch the same element; each has its own observer. */
const owners = new WeakMap<HTMLElement, Map<number, IntersectionObserver>>()

const ownerOf = (binding: DirectiveBinding) => binding.instance?.$.uid ?? -1

function stop(element: HTMLElement, binding: DirectiveBinding) {
  owners.get(element)?.get(ownerOf(binding))?.disconnect()
  owners.get(element)?.delete(ownerOf(binding))
}

function start(element: HTMLElement, binding: DirectiveBinding<IntersectValue, 'once' | 'quiet'>) {
  if (!('IntersectionObserver' in globalThis)) return
  const { value, modifiers } = binding
  const { handler, options } = typeof value === 'function' ? { handler: value, options: undefined } : value
  let isFirst = true
  const observer = new IntersectionObserver((entries, self) => {
    // Drops a report that was still queued when its observer was stopped or replaced.
    if (owners.get(element)?.get(ownerOf(binding)) !== self) return
    const isIntersecting = entries.some((entry) => entry.isIntersecting)
    const held = isFirst && (modifiers.quiet || (modifiers.once && !isIntersecting))
    isFirst = false
    if (!held) handler?.(isIntersecting, entries, self)
    if (isIntersecting && modifiers.once) stop(element, binding)
  }, options)
  owners.set(element, (owners.get(element) ?? new Map()).set(ownerOf(binding), observer))
  observer.observe(element)
}

/** `once`: until the element is first seen. `quiet`: says nothing of how it stood at the beginning. */
export const vIntersect: ObjectDirective<HTMLElement, IntersectValue, 'once' | 'quiet'> = {
  mounted: start,
  updated(element, binding) {
    // A `once` observer that has done its work is gone from the map, and a re-render must not
    // revive it.
    if (!owners.get(element)?.has(ownerOf(binding))) return
    stop(element, binding)
    start(element, binding)
  },
  unmounted: stop,
}
