import type { Directive } from 'vue'

let renderer: typeof import('./markdownRenderer') | undefined

/** Whoever waits for it before showing a text spares the reader a jump: the text is then there at once. */
export const loadMarkdown = async () => void (renderer ??= await import('./markdownRenderer'))

const wanted = new WeakMap<HTMLElement, string>()

async function show(element: HTMLElement, text: string, linkClass?: string) {
  wanted.set(element, text)
  if (!renderer) await loadMarkdown().catch(() => {})
  if (wanted.get(element) !== text) return
  if (renderer) element.innerHTML = renderer.purify(renderer.createMarkdownRenderer(linkClass)(text))
  else element.textContent = text // without the renderer the text can still be read
}

/** `v-markdown="text"`; the argument is a class for its links: `v-markdown:inverse-links="text"`. */
export const vMarkdown: Directive<HTMLElement, string | undefined> = {
  mounted(element, { value, arg }) {
    element.classList.add('markdown')
    void show(element, value ?? '', arg)
  },
  updated(element, { value, oldValue, arg }) {
    if (value !== oldValue) void show(element, value ?? '', arg)
  },
}
