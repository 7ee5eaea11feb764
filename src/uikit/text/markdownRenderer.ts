import './markdown.css'
import createMarkdown, { type MarkdownIt, type MarkdownItOptions } from 'markdown-it'
import type { full } from 'markdown-it-emoji'
import { escapeHtml } from '@/core/text/html'

/** Pictures of these kinds are shown as links only: an SVG can hold anything. */
const unsafePictures = [/svg/]

/** "#ticket123" leads to that ticket. */
function ticketLinks(markdown: MarkdownIt, linkAttributes: string) {
  const reference = /(?<![\w#/])#ticket\d+(?!\w)/gi
  markdown.core.ruler.after('linkify', 'ticket', (state) => {
    for (const block of state.tokens) {
      let insideLink = 0
      block.children = (block.children ?? []).flatMap((token) => {
        if (token.type === 'link_open') insideLink++
        if (token.type === 'link_close') insideLink--
        if (token.type !== 'text' || insideLink || !reference.test(token.content)) return token
        reference.lastIndex = 0
        const tags = token.content.match(reference)!
        return token.content.split(reference).flatMap((content, index) => {
          const text = new state.Token('text', '', 0)
          text.content = content
          if (index === tags.length) return text
          const link = new state.Token('html_inline', '', 0)
          const tag = tags[index]!
          link.content = `<a href="/support/${tag.slice('#ticket'.length)}"${linkAttributes}>${tag}</a>`
          return [text, link]
        })
      })
    }
  })
}

export interface MarkdownOptions {
  /** What looks like markup in the text works as markup. */
  html?: boolean
  /** Pictures are links only: loading one tells its host whatever the text has put into the address. */
  noPictures?: boolean
  /** Quotes, dashes and dots stay as they are written: they may belong to a command that is copied. */
  exact?: boolean
  /** Line breaks stay, and a backslash takes a sign's meaning away. */
  breaks?: boolean
}

/** "shop.ru" and "www.shop.ru" are links too. "install.sh" and "imagick.so" are files: such an address is a stranger's. */
function createParser(options?: MarkdownItOptions) {
  const markdown = createMarkdown({ ...options, linkify: true })
  const { linkify } = markdown
  const tlds = linkify.re.opts.tlds?.filter((zone) => !['py', 'sh', 'so'].includes(zone))
  linkify.set({ fuzzyLink: true, tlds })
  return markdown
}

/** Turns a text of the back end into markup. */
export function createMarkdownRenderer(
  linkClass?: string,
  { html = false, noPictures, exact, breaks = false }: MarkdownOptions = {},
  emoji?: typeof full,
) {
  const classAttribute = linkClass ? ` class="${escapeHtml(linkClass)}"` : ''
  const markdown = createParser({ html, breaks })
  if (!breaks) markdown.disable('escape')
  markdown.use(ticketLinks, classAttribute)
  if (emoji) markdown.use(emoji, { shortcuts: {} })

  const { rules } = markdown.renderer
  rules.link_open = (tokens, index, options, _env, self) => {
    const link = tokens[index]!
    link.attrSet('target', '_blank')
    link.attrSet('rel', 'noopener')
    if (linkClass) link.attrSet('class', linkClass)
    return self.renderToken(tokens, index, options)
  }
  rules.image = (tokens, index) => {
    const image = tokens[index]!
    const source = String(image.attrGet('src') ?? '')
    if (!source) return ''
    const address = escapeHtml(source)
    const extension = source.split('.').at(-1)!
    const isShown = !noPictures && !unsafePictures.some((pattern) => pattern.test(extension))
    const content = isShown ? `<img src="${address}" alt="${escapeHtml(image.content)}">` : address
    const isInLink = tokens.slice(0, index).findLast(({ tag }) => tag === 'a')?.type === 'link_open'
    if (isInLink) return content
    return `<a href="${address}" target="_blank" rel="noopener"${classAttribute}>${content}</a>`
  }
  // The ":a:" in "2001:db8:a::1" is no emoji.
  rules.emoji = (tokens, index) => {
    const { markup, content } = tokens[index]!
    const [before = '', after = ''] = [tokens[index - 1]?.content, tokens[index + 1]?.content]
    return /[a-z\d]:?$/i.test(before) && /^[a-z\d:]/i.test(after) ? `:${markup}:` : content
  }
  // A table's cell has no other way to begin a new line, so models write it there.
  if (breaks) rules.text = (tokens, index) => escapeHtml(tokens[index]!.content).replace(/&lt;br ?\/?&gt;/gi, '<br>')
  // What scrolls sideways must be reachable by keyboard.
  rules.table_open = () => '<div class="markdown-table-wrapper" tabindex="0"><table class="markdown-table">'
  rules.table_close = () => '</table></div>'

  /** The markup of each paragraph, list, table and so on. */
  function blocks(text: string) {
    // The typographer would make a dash of the hyphens in "xn--…", a name that is there to be copied.
    markdown.set({ typographer: !exact && !/xn--/i.test(text) })
    const tokens = markdown.parse(text, {})
    const ends = tokens.flatMap(({ level, nesting }, index) => (level === 0 && nesting <= 0 ? [index + 1] : []))
    return ends.map((end, index) =>
      markdown.renderer
        .render(tokens.slice(ends[index - 1] ?? 0, end), markdown.options, {})
        .replaceAll('<pre>', '<pre tabindex="0">'),
    )
  }
  return Object.assign((text: string) => blocks(text).join(''), { blocks })
}

/** The second lock on the door, for what a plug-in may do; for texts with markup of their own it is the only one. */
export { sanitize } from './sanitize'

let linkify: MarkdownIt['linkify'] | undefined
/** The links in a plain text, by the rules that Markdown texts follow. */
export const findLinks = (text: string) => (linkify ??= createParser().linkify).match(text) ?? []
