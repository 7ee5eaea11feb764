import { webAddress } from '@/core/links/addresses'
import { normalizeArray } from '@/uikit/utilities'
import { create, readBlockOptions } from './elements'

/** The options are JSON inside an attribute: no sanitiser has looked at their addresses. */
const addressOf = (value: unknown) => (typeof value === 'string' ? webAddress(value) : undefined)

/** An address, or a record with `src` and `type`. */
function toSource(given: unknown) {
  const { src = given, type } = (given ?? {}) as { src?: unknown; type?: string }
  const address = addressOf(src)
  return address ? [Object.assign(create('source', ''), { src: address }, type && { type })] : []
}

export function setUpVideoBlock(block: HTMLElement) {
  const options = readBlockOptions(block, 'data-setup')
  const video = block.querySelector('video')
  if (!options || !video) return
  const poster = addressOf(options.poster)
  const muted = options.muted === true
  Object.assign(video, { muted, volume: muted ? 0 : 1, autoplay: !!options.autoplay, controls: !!options.controls })
  if (poster) video.poster = poster
  video.setAttribute('playsinline', '')

  const sources = normalizeArray(options.sources).flatMap(toSource)
  if (!sources.length) return
  video.removeAttribute('src')
  video.prepend(...sources)
  video.load()
}
