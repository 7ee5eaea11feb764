const blocked = 'zui-overlay-scroll-blocked'
let locks = 0

export const isPageLocked = () => locks > 0

/**
 * Holds the page still while anything lies over it; returns the release. All dialogs share the count, so the page moves
 * again when the last one has closed, whichever that is.
 */
export function lockPageScroll() {
  const root = document.documentElement
  if (locks++ === 0) {
    const hadScrollbar = window.innerWidth > root.clientWidth
    root.style.setProperty('--zui-body-scroll-x', `${-root.scrollLeft}px`)
    root.style.setProperty('--zui-body-scroll-y', `${-root.scrollTop}px`)
    root.style.scrollbarGutter = hadScrollbar ? 'stable' : '' // else the page grows sideways
    root.classList.add(blocked)
  }
  let held = true
  return () => {
    if (!held) return
    held = false
    if (--locks > 0) return
    root.classList.remove(blocked)
    for (const name of ['--zui-body-scroll-x', '--zui-body-scroll-y', 'scrollbar-gutter'])
      root.style.removeProperty(name)
  }
}
