import { onScopeDispose, readonly, shallowRef, watch, type Ref } from 'vue'

declare global {
  /** Every open surface of the kit, the lowest first: its owner's id and its z-index. Every copy of the kit shares it. */
  var __zuiLayerStack: [owner: number, zIndex: number][] | undefined
}
const stack = (globalThis.__zuiLayerStack ??= [])
let owners = 0

/** The highest open overlay of the widget set; its own list of them is closed to others. */
const topWidgetLayer = () =>
  Math.max(
    -Infinity,
    ...[...document.querySelectorAll('.v-overlay--active')].map(
      (overlay) => Number(getComputedStyle(overlay).zIndex) || 0,
    ),
  )

/** The highest z-index on the page, of the kit's surfaces and the widget set's. */
export const topLayer = () => Math.max(topWidgetLayer(), stack.at(-1)?.[1] ?? -Infinity)

/** Puts each newly opened surface above all that are open already. */
export function useLayerZIndex(open: Readonly<Ref<boolean>>, base: () => number) {
  const owner = ++owners
  const zIndex = shallowRef(base())
  const leave = () => {
    const place = stack.findIndex(([id]) => id === owner)
    if (place >= 0) stack.splice(place, 1)
  }
  watch(
    open,
    (isOpen) => {
      if (!isOpen) return leave()
      if (stack.some(([id]) => id === owner)) return
      const top = topLayer()
      zIndex.value = top === -Infinity ? base() : top + 10
      stack.push([owner, zIndex.value])
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(leave)
  return { zIndex: readonly(zIndex), isTop: () => stack.at(-1)?.[0] === owner }
}
