/** Whether a finger that moves `down` over `target` would scroll the page behind the open dialog. */
function wouldScrollPage(target: EventTarget | null, down: boolean) {
  if (!(target instanceof Element)) return true
  const content = target.closest('.v-overlay__content')
  for (let element: Element | null = target; content && element; element = element.parentElement) {
    const { scrollTop, clientHeight, scrollHeight } = element
    if (scrollHeight > clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY))
      return down ? scrollTop <= 0 : scrollTop + clientHeight >= scrollHeight
    if (element === content) break
  }
  return true
}

/** While a dialog is open, a finger scrolls its content and never the page behind it. */
export function guardTouchScroll() {
  let start = 0
  document.addEventListener('touchstart', ({ touches }) => void (start = touches[0]?.clientY ?? 0), { passive: true })
  document.addEventListener(
    'touchmove',
    (event) => {
      if (!document.documentElement.classList.contains('v-overlay-scroll-blocked')) return
      const down = (event.touches[0]?.clientY ?? start) > start
      if (event.cancelable && wouldScrollPage(event.target, down)) event.preventDefault()
    },
    { passive: false },
  )
}
