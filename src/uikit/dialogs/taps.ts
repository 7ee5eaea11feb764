/** Where the finger has touched the page, the last time and the time before. Browsers count clicks of a mouse only. */
let taps: PointerEvent[] = []
const note = (event: PointerEvent) => void (taps = [...taps.slice(-1), event])

/** From then on touches are noted, however often it is called. */
export const watchTaps = () => addEventListener('pointerdown', note, { capture: true, passive: true })

const fingertip = 30

/** The finger has come down where it was before. */
export function isTapRepeated() {
  const [before, now] = taps
  if (!before || now?.pointerType !== 'touch') return false
  return Math.hypot(now.clientX - before.clientX, now.clientY - before.clientY) < fingertip
}
