import { watch } from 'vue'

const activity = ['pointermove', 'pointerdown', 'keydown']

/** While `isWatching`, calls `onIdle` when the customer has done nothing for `limit` ms. */
export function useIdleLimit(isWatching: () => boolean, limit: number, onIdle: () => void) {
  watch(isWatching, (watching, _, onCleanup) => {
    if (!watching) return
    // The time is checked too: timers stand still while the device sleeps.
    let deadline = Date.now() + limit
    const check = () => Date.now() >= deadline && onIdle()
    function prolong() {
      if (Date.now() < deadline) deadline = Date.now() + limit
    }
    const timer = setInterval(check, 1000)
    for (const name of activity) window.addEventListener(name, prolong, true)
    onCleanup(() => {
      clearInterval(timer)
      for (const name of activity) window.removeEventListener(name, prolong, true)
    })
  })
}
