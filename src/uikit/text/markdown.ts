import type { Directive } from 'vue'

let renderer: typeof import('./markdownRenderer') | undefined

/** Whoever waits for it before showing a text spares the reader a jump: the text is then there at once. */
export const loadMarkdown = async () => void (renderer ??= await import('./markdownRenderer'))

/** Words, and marks that end a clause: the renderer, which weighs 70 kB, would change nothing in them. */
const plainText = /^(?:\p{L}(?:[\p{L}\d \u00a0₽%«»—’]|[.,:;!?](?= |$)|-(?=\p{L})|(?<=\d)[:,](?=\d))*)?$/u
export const mayHoldMarkup = (text: string) => !plainText.test(text)

const wanted = new WeakMap<HTMLElement, string>()

async function show(element: HTMLElement, text: string, linkClass?: string, html = false) {
  wanted.set(element, text)
  if (!text) return element.replaceChildren()
  if (!mayHoldMarkup(text))
    return element.replaceChildren(Object.assign(document.createElement('p'), { textContent: text }))
  if (!renderer) await loadMarkdown().catch(() => {})
  if (wanted.get(element) !== text) return
  if (renderer) element.innerHTML = renderer.sanitize(renderer.createMarkdownRenderer(linkClass, { html })(text))
  else element.textContent = text // without the renderer the text can still be read
}

/**
 * `v-markdown="text"`; the argument is a class for its links: `v-markdown:inverse-links="text"`. With `.html` the markup in
 * the provider's own text works too, as far as it is harmless.
 */
export const vMarkdown: Directive<HTMLElement, string | undefined, 'html'> = {
  mounted(element, { value, arg, modifiers }) {
    element.classList.add('markdown')
    void show(element, value ?? '', arg, modifiers.html)
  },
  updated(element, { value, oldValue, arg, modifiers }) {
    if (value !== oldValue) void show(element, value ?? '', arg, modifiers.html)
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
