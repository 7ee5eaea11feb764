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

/**
 * Who scrolls past a slider must not change what he orders: the widget hears of a finger only once that goes sideways. A tap
 * reaches it as a click.
 */
function guardSliders() {
  let resting: { target: Element; x: number; y: number } | undefined
  const options = { capture: true, passive: true }
  document.addEventListener(
    'touchstart',
    (event) => {
      const { isTrusted, target, touches } = event
      if (!isTrusted) return // passed on below
      const isOnSlider = target instanceof Element && target.closest('.v-slider')
      resting = isOnSlider ? { target, x: touches[0].clientX, y: touches[0].clientY } : undefined
      if (resting) event.stopPropagation()
    },
    options,
  )
  document.addEventListener(
    'touchmove',
    ({ touches }) => {
      if (!resting) return
      const { target, x: clientX, y: clientY } = resting
      const [sideways, upright] = [touches[0].clientX - clientX, touches[0].clientY - clientY].map(Math.abs)
      if (Math.max(sideways, upright) < 4) return
      resting = undefined
      const start = Object.assign(new Event('touchstart', { bubbles: true }), { touches: [{ clientX, clientY }] })
      if (sideways > upright) target.dispatchEvent(start)
    },
    options,
  )
}

/** While a dialog is open, a finger scrolls its content and never the page behind it. */
export function guardTouchScroll() {
  let start = 0
  const rememberStart = ({ touches }: TouchEvent) => void (start = touches[0]?.clientY ?? 0)
  document.addEventListener('touchstart', rememberStart, { capture: true, passive: true })
  document.addEventListener(
    'touchmove',
    (event) => {
      if (!document.documentElement.classList.contains('v-overlay-scroll-blocked')) return
      const down = (event.touches[0]?.clientY ?? start) > start
      if (event.cancelable && wouldScrollPage(event.target, down)) event.preventDefault()
    },
    { passive: false },
  )
  guardSliders()
}
