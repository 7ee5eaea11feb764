import type { Directive } from 'vue'

const wanted = new WeakMap<HTMLElement, string>()

async function show(element: HTMLElement, text: string, linkClass?: string) {
  wanted.set(element, text)
  const markup = await import('./markdownRenderer').then(
    ({ createMarkdownRenderer, purify }) => purify(createMarkdownRenderer(linkClass)(text)),
    () => undefined,
  )
  if (wanted.get(element) !== text) return
  if (markup !== undefined) element.innerHTML = markup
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
