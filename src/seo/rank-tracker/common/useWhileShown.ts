import { onActivated, onDeactivated, watch } from 'vue'

/**
 * A kept-alive page loads each time it is shown, and whenever one of `sources` changes meanwhile. It loads in the hook itself:
 * only there does a store's list learn its page, and is read anew when the customer comes back to that after a while.
 */
export function useWhileShown(load: () => unknown, ...sources: (() => unknown)[]) {
  let isShown = false
  onActivated(() => {
    isShown = true
    void load()
  })
  onDeactivated(() => (isShown = false))
  watch(sources, () => isShown && load())
}
