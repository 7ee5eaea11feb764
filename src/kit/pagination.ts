import { roundTo } from '@/uikit/text/formatters'

/** Fewer entries than these are never cut: the first, the last, two gaps and one page between them. */
const leastEntries = 5

/** How many page buttons have room beside the arrows. */
function fittingPages(width: number, entry: number, arrows: number) {
  return Math.max(0, Math.floor(roundTo(width / entry - (arrows + 1), 2)))
}

interface Measured {
  width: number
  entry: number
  /** Buttons beside the pages: 2, or 4 with the first and the last page. */
  arrows: number
}

export function visibleCount(wanted: number | undefined, { width, entry, arrows }: Measured, windowWidth: number) {
  const isMeasured = width > 0 && entry > 0
  const count = wanted ?? (isMeasured ? fittingPages(width, entry, arrows) : fittingPages(windowWidth, 58, arrows))
  const visible = count <= 1 ? count : count + 1
  if (!isMeasured || visible <= 1) return visible
  const room = Math.floor(roundTo(width / entry, 2)) - arrows
  return Math.max(2, Math.min(visible, room))
}

const range = (from: number, count: number) => Array.from({ length: count }, (_, index) => from + index)

/** The pages to show; `null` stands for a gap. */
export function pageEntries(page: number, start: number, length: number, visible: number): (number | null)[] {
  if (!(length > 0) || length > Number.MAX_SAFE_INTEGER || visible <= 0) return []
  if (visible === 1) return [page]
  const entries = Math.max(visible, leastEntries)
  if (length <= entries) return range(start, length)
  const last = start + length - 1
  const middle = entries - 4
  const left = page - Math.floor((middle - 1) / 2)
  if (left <= start + 2) return [...range(start, entries - 2), null, last]
  if (left + middle - 1 >= last - 2) return [start, null, ...range(last - entries + 3, entries - 2)]
  return [start, null, ...range(left, middle), null, last]
}
