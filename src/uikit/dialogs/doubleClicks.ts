/**
 * Many customers click everything twice, and a finger taps twice by accident. The second half of such a click must not
 * answer the dialog that the first has opened, nor close it as a click beside it: on phones a sheet's "Pay" or "Delete"
 * rises right under the finger.
 */
let presses = 0
/** Presses on one spot, one after the other: where and when the last one was, and the number of the first. */
let run = { x: 0, y: 0, at: 0, isTouch: false, first: 0 }
/** The newest dialog: after how many presses it was opened, and since when it stands. */
let newest = { presses: 0, at: 0 }

const fingertip = 30
/** Between the halves of a double tap, in ms, by the device's clock: however slow the page is. */
const longestPause = 350
/** Nobody has read a dialog so soon, in ms. */
const unread = 400

function note({ clientX: x, clientY: y, timeStamp: at, pointerType }: PointerEvent) {
  presses++
  const isTouch = pointerType === 'touch'
  const isRepeated = Math.hypot(x - run.x, y - run.y) < fingertip && !(isTouch && at - run.at > longestPause)
  run = { x, y, at, isTouch, first: isRepeated ? run.first : presses }
}

function ignoreSecondHalf(event: MouseEvent) {
  if (Date.now() - newest.at > unread || run.first > newest.presses) return
  // Browsers count the clicks of a mouse only; the keyboard's have no number at all.
  if (event.detail < (run.isTouch ? 1 : 2)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** From then on presses are noted, however often it is called. */
export function watchPresses() {
  addEventListener('pointerdown', note, { capture: true, passive: true })
  addEventListener('click', ignoreSecondHalf, { capture: true })
}

export const noteOpening = () => void (newest = { presses, at: Date.now() })
/** On a slow phone that takes a while. */
export const noteStanding = () => void (newest.at = Date.now())
