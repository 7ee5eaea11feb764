import { isPageLocked } from '@/uikit/dialogs/pageLock'

/** Only a part of the page is in sight where it is enlarged or a keyboard is open: there a finger moves that part. */
function isPartInSight(down: boolean) {
  const { offsetTop = 0, height = Infinity } = window.visualViewport ?? {}
  return down ? offsetTop >= 1 : offsetTop + height <= document.documentElement.clientHeight - 1
}

/** Whether nothing but the page itself can follow a finger that moves `down` over `target`. */
function wouldScrollPage(target: EventTarget | null, down: boolean) {
  if (isPartInSight(down)) return false
  let element = target instanceof Element ? target : null
  for (; element?.parentElement; element = element.parentElement) {
    const { scrollTop, clientHeight, scrollHeight } = element
    const hasRoom = down ? scrollTop > 0 : scrollTop + clientHeight < scrollHeight
    if (hasRoom && /auto|scroll/.test(getComputedStyle(element).overflowY)) return false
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

const isInList = (target: EventTarget | null) => target instanceof Element && target.closest('.v-menu .v-list')

/**
 * While a dialog is open, a finger scrolls its content and never the page behind it. Pulled down, that would be loaded anew,
 * and all that was typed or being paid for would be gone. Flicked on at its end, a list would close with the page's first move.
 */
export function guardTouchScroll() {
  let start = { x: 0, y: 0 }
  const rememberStart = ({ touches: [touch] }: TouchEvent) => (start = { x: touch!.clientX, y: touch!.clientY })
  document.addEventListener('touchstart', rememberStart, { capture: true, passive: true })
  document.addEventListener(
    'touchmove',
    (event) => {
      const [touch, second] = event.touches
      if (!touch || second || !(isPageLocked() || isInList(event.target))) return // two fingers enlarge the page
      const [sideways, upright] = [touch.clientX - start.x, touch.clientY - start.y]
      if (Math.abs(sideways) > Math.abs(upright)) return
      if (event.cancelable && wouldScrollPage(event.target, upright > 0)) event.preventDefault()
    },
    { passive: false },
  )
  guardSliders()
}
