import { nextTick, watch } from 'vue'

/** A form that is inert while it sends loses the focus. After a refusal the keyboard goes on where it was. */
export function useFocusReturn(isInert: () => boolean) {
  let focused: Element | null = null
  watch(isInert, async (inert) => {
    if (inert) return void (focused = document.activeElement)
    await nextTick()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  })
}
