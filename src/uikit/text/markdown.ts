import type { Directive } from 'vue'
import type { MarkdownOptions } from './markdownRenderer'

let renderer: typeof import('./markdownRenderer') | undefined

/** Whoever waits for it before showing a text spares the reader a jump: the text is then there at once. */
export const loadMarkdown = async () => void (renderer ??= await import('./markdownRenderer'))

/** Words, and marks that end a clause: the renderer, which weighs 70 kB, would change nothing in them. */
const plainText = /^(?:\p{L}(?:[\p{L}\d \u00a0₽%«»—’]|[.,:;!?](?= |$)|-(?=\p{L})|(?<=\d)[:,](?=\d))*)?$/u
export const mayHoldMarkup = (text: string) => !plainText.test(text)

const wanted = new WeakMap<HTMLElement, string>()

/** Making a renderer costs more than a page of text, and a streamed text is drawn many times a second. */
const renderers = new Map<string, { blocks(text: string): string[] }>()
/** The markup of an element's children: of a text that grows, only the end is drawn anew. */
const drawn = new WeakMap<HTMLElement, string[]>()

async function show(element: HTMLElement, text: string, linkClass: string | undefined, options: MarkdownOptions) {
  wanted.set(element, text)
  const before = drawn.get(element) ?? []
  drawn.delete(element)
  if (!text) return element.replaceChildren()
  if (!mayHoldMarkup(text))
    return element.replaceChildren(Object.assign(document.createElement('p'), { textContent: text }))
  if (!renderer) await loadMarkdown().catch(() => {})
  if (wanted.get(element) !== text) return
  if (!renderer) return element.replaceChildren(text) // without the renderer the text can still be read
  const kind = JSON.stringify([linkClass, options])
  if (!renderers.has(kind)) renderers.set(kind, renderer.createMarkdownRenderer(linkClass, options))
  const blocks = renderers.get(kind)!.blocks(text)
  let kept = 0
  while (kept < blocks.length && blocks[kept] === before[kept]) kept++
  const lastKept = element.children[kept - 1]
  while (element.lastChild && element.lastChild !== lastKept) element.lastChild.remove()
  element.insertAdjacentHTML('beforeend', renderer.sanitize(blocks.slice(kept).join('')))
  if (!options.html) drawn.set(element, blocks) // a text's own markup need not be one element a block
}

/**
 * `v-markdown="text"`; the argument is a class for its links: `v-markdown:inverse-links="text"`. With `.html` the markup in
 * the provider's own text works too, as far as it is harmless. With `.noPictures` nothing is loaded from anywhere, with
 * `.verbatim` no sign is made prettier.
 */
export const vMarkdown: Directive<HTMLElement, string | undefined, keyof MarkdownOptions> = {
  mounted(element, { value, arg, modifiers }) {
    element.classList.add('markdown')
    void show(element, value ?? '', arg, modifiers)
  },
  updated(element, { value, oldValue, arg, modifiers }) {
    if (value !== oldValue) void show(element, value ?? '', arg, modifiers)
  },
}

/** A plain text cut at its links; a piece with a `url` is one. Without the renderer it is one piece. */
export function linkify(text: string): { text: string; url?: string }[] {
  let end = 0
  const pieces = (renderer?.findLinks(text) ?? []).flatMap((link) => {
    const before = text.slice(end, link.index)
    end = link.lastIndex
    return [{ text: before }, { text: link.text, url: link.url }]
  })
  return [...pieces, { text: text.slice(end) }].filter((piece) => piece.text)
}
