const ellipsis = '…'
const DNS_NODE_TITLE_MAX_LENGTH = 40
const DNS_NODE_TITLE_SIDE_LENGTH = 20

const shortenTo = (text: string, length: number) =>
  text.slice(0, Math.ceil(length / 2)) + ellipsis + text.slice(text.length - Math.floor(length / 2))

/** Cuts out the middle: both the subzone and the domain stay readable. Without `fits` it goes by the number of letters. */
export function shortenTitle(text: string, fits?: (candidate: string) => boolean) {
  if (!fits) return text.length > DNS_NODE_TITLE_MAX_LENGTH ? shortenTo(text, 2 * DNS_NODE_TITLE_SIDE_LENGTH) : text
  if (fits(text)) return text
  let [low, high] = [0, text.length - ellipsis.length]
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (fits(shortenTo(text, middle))) low = middle
    else high = middle - 1
  }
  return shortenTo(text, low)
}

let canvas: CanvasRenderingContext2D | null | undefined

/** Tells whether a text, written in the element's font, is no wider than `width`. */
export function fitsInto(element: Element, width: number) {
  const context = (canvas ??= document.createElement('canvas').getContext('2d'))
  if (!context) return undefined
  const { fontStyle, fontWeight, fontSize, fontFamily } = getComputedStyle(element)
  context.font = `${fontStyle} ${fontWeight} ${fontSize} ${fontFamily}`
  const margin = 4
  return (text: string) => context.measureText(text).width <= width - margin
}
