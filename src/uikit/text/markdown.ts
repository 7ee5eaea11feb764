import type { Directive } from 'vue'
import type { MarkdownOptions } from './markdownRenderer'

let renderer: typeof import('./markdownRenderer') | undefined
/** All 1,900 of them, for the few texts that hold one. */
let emoji: typeof import('markdown-it-emoji').full | undefined
/** Their names stand in the text, as ":tada:". */
const needsEmoji = (text: string) => /:[\w+-]+:/.test(text)
const isReadyFor = (text: string) => renderer && (emoji || !needsEmoji(text))

/**
 * What this text needs, or nearly any. Whoever waits for it before showing the text spares the reader a jump: it is then there
 * at once. Never fails.
 */
export async function loadMarkdown(text = '') {
  if (isReadyFor(text)) return
  await Promise.allSettled([
    import('./markdownRenderer').then((module) => (renderer = module)),
    needsEmoji(text) && import('markdown-it-emoji').then(({ full }) => (emoji = full)),
  ])
}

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
  if (!isReadyFor(text)) await loadMarkdown(text)
  if (wanted.get(element) !== text) return
  if (!renderer) return element.replaceChildren(text) // without the renderer the text can still be read
  const usedEmoji = needsEmoji(text) ? emoji : undefined
  const kind = JSON.stringify([linkClass, options, Boolean(usedEmoji)])
  if (!renderers.has(kind)) renderers.set(kind, renderer.createMarkdownRenderer(linkClass, options, usedEmoji))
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
 * `.exact` no sign is made prettier, with `.breaks` line breaks stay.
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
