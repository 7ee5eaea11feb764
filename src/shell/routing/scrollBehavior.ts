import type { RouteLocationNormalized, RouterScrollBehavior } from 'vue-router'

/** So long the way back waits for a page's data, without which it is too short for the old place. */
const patience = 1500

function staysOnPage(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (to.path === from.path) return true
  // Another name for what is shown, as after a renaming.
  if (history.state?.replaced && to.matched.at(-1) === from.matched.at(-1)) return true
  return to.matched.some((record) => record.meta.keepsScroll && from.matched.includes(record))
}

let navigations = 0

/** A new page starts at its top; the way back leads to where the customer was. */
export const scrollBehavior: RouterScrollBehavior = async (to, from, saved) => {
  const own = ++navigations
  if (staysOnPage(to, from)) return false
  if (!saved) return to.hash && document.getElementById(to.hash.slice(1)) ? false : { top: 0 }

  const deadline = performance.now() + patience
  while (document.documentElement.scrollHeight - innerHeight < saved.top && performance.now() < deadline)
    await new Promise(requestAnimationFrame)
  return own === navigations && saved
}
