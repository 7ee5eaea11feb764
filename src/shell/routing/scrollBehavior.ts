import type { RouteLocationNormalized, RouterScrollBehavior } from 'vue-router'
import { allBuilt } from '@/uikit/browser/turns'

/** So long the way back waits for a page that grows no more; without its data it is too short for the old place. */
const patience = 3000

function staysOnPage(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (to.path === from.path) return true
  // The same page under a new address, as after a renaming.
  if (history.state?.replaced && to.matched.at(-1) === from.matched.at(-1)) return true
  return to.matched.some((record) => record.meta.keepsScroll && from.matched.includes(record))
}

/** Counts what the customer does: who has moved on, or scrolls himself, is not taken away from there. */
let moves = 0
for (const move of ['wheel', 'touchmove', 'keydown', 'mousedown'])
  window.addEventListener(move, () => void moves++, { capture: true, passive: true })

// For the page that is loaded anew. The router notes it too, but so late that Chromium has stopped listening.
window.addEventListener('beforeunload', () => {
  const scroll = { left: scrollX, top: scrollY }
  if (history.state) history.replaceState({ ...history.state, scroll }, '')
})

/** A new page starts at its top; the way back leads to where the customer was. */
export const scrollBehavior: RouterScrollBehavior = async (to, from, saved) => {
  if (staysOnPage(to, from)) return false
  const own = ++moves
  if (!saved) return to.hash && document.getElementById(to.hash.slice(1)) ? false : { top: 0 }

  const { documentElement: page } = document
  // Phones scroll by parts of a pixel, but round a page's length; and their address bar comes and goes with the scrolling.
  const isTooShort = () => page.scrollHeight - page.clientHeight < Math.floor(saved.top)
  let [length, deadline] = [0, 0]
  while (own === moves && isTooShort()) {
    // A phone takes its time to build a page, the first one behind the splash.
    if (page.scrollHeight !== length || !('appReady' in page.dataset)) deadline = performance.now() + patience
    if (performance.now() > deadline) break
    length = page.scrollHeight
    await new Promise(requestAnimationFrame)
  }
  await allBuilt() // what still comes in above would move the old place away
  return own === moves && saved
}
