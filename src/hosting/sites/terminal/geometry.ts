/** Where the terminal window stands and how large it is, in pixels. */
export interface Rect {
  width: number
  height: number
  left: number
  top: number
}
export interface Viewport {
  width: number
  height: number
}

export const floating = { width: 600, height: 564 }
const dockedHeight = 320

const middle = (outer: number, inner: number) => Math.max(0, (outer - inner) / 2)

/** As the customer has left it, else in the middle; on narrow screens over the whole page. */
export function initialRect(viewport: Viewport, stored: Partial<Rect> = {}, isWide = true): Rect {
  const width = isWide ? stored.width || floating.width : viewport.width
  const height = isWide ? stored.height || floating.height : viewport.height
  return {
    width,
    height,
    left: stored.left || (isWide ? middle(viewport.width, width) : 0),
    top: stored.top || (isWide ? middle(viewport.height, height) : 0),
  }
}

export const modes = {
  docked: ({ width, height }: Viewport): Rect => ({ width, height: dockedHeight, left: 0, top: height - dockedHeight }),
  full: ({ width, height }: Viewport): Rect => ({ width, height, left: 0, top: 0 }),
  floating: (): Rect => ({ ...floating, left: 0, top: 0 }),
}
export type Mode = keyof typeof modes

export function modeOf({ width, height, top }: Rect, viewport: Viewport): Mode {
  if (width !== viewport.width) return 'floating'
  if (height === dockedHeight && top === viewport.height - height) return 'docked'
  return height === viewport.height ? 'full' : 'floating'
}

const clamp = (value: number, highest: number) => Math.min(Math.max(0, value), Math.max(0, highest))

/** Moved, and still inside the page. */
export const moveTo = (rect: Rect, left: number, top: number, viewport: Viewport): Rect => ({
  ...rect,
  left: clamp(left, viewport.width - rect.width),
  top: clamp(top, viewport.height - rect.height),
})

const smallest = { width: 288, height: 160 }

/** By its lower right corner, which stays inside the page. */
export const resizeTo = (rect: Rect, width: number, height: number, viewport: Viewport): Rect => ({
  ...rect,
  width: Math.max(smallest.width, Math.min(width, viewport.width - rect.left)),
  height: Math.max(smallest.height, Math.min(height, viewport.height - rect.top)),
})

/** After the page has become smaller: what sticks out goes to the edge and shrinks. */
export function fitInto(rect: Rect, viewport: Viewport): Rect {
  const fitted = { ...rect }
  if (rect.left + rect.width > viewport.width)
    Object.assign(fitted, { left: 0, width: Math.min(rect.width, viewport.width) })
  if (rect.top + rect.height > viewport.height)
    Object.assign(fitted, { top: 0, height: Math.min(rect.height, viewport.height) })
  return fitted
}
