/** Coloured code without an editor, for markup that is no component. Everything else uses `CodeBox`. */
import { highlightCode, tagHighlighter } from '@lezer/highlight'
import { loadLanguage } from './languages'
import { tagColors } from './tagColors'

/** Gives each tag's colour where a class would stand. */
const colors = tagHighlighter(tagColors.map(({ tag, color }) => ({ tag, class: color })))

export async function highlight(text: string, languageName: string): Promise<(Node | string)[]> {
  const language = await loadLanguage(languageName)
  if (!language) return [text]
  const pieces: (Node | string)[] = []
  function put(piece: string, ownColors: string) {
    const span = Object.assign(document.createElement('span'), { textContent: piece })
    span.style.color = ownColors.split(' ').at(-1)!
    pieces.push(ownColors ? span : piece)
  }
  highlightCode(text, language.parser.parse(text), colors, put, () => pieces.push('\n'))
  return pieces
}
