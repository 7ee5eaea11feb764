import type { Content, ContentText } from 'pdfmake/interfaces'
import { t } from '@/core/text/i18n'
import type { HintItem } from '../../hints/hintItems'
import { pdfReportStyle } from './style'

const { colors, typography, spacing } = pdfReportStyle
/** Fixed, less the cell's own padding and lines: a long address would push a free column beyond the page. */
const codeWidth = pdfReportStyle.contentWidth() - 2 * spacing.problemTable.bodyX - 10

type RunStyle = Pick<ContentText, 'bold' | 'italics' | 'font'>
const styles: Record<string, RunStyle> = {
  B: { bold: true },
  STRONG: { bold: true },
  I: { italics: true },
  CODE: { font: typography.codeFont },
}

function runsOf(node: Node, style: RunStyle): ContentText[] {
  if (node.nodeType === Node.TEXT_NODE) return [{ text: node.textContent ?? '', ...style }]
  if (node.nodeName === 'BR') return [{ text: '\n' }]
  return [...node.childNodes].flatMap((child) => runsOf(child, { ...style, ...styles[node.nodeName] }))
}
const markupRuns = (html: string) => runsOf(new DOMParser().parseFromString(html, 'text/html').body, {})

function convert(item: HintItem): Content[] {
  const { paragraphBottom: marginBottom, codeBlockPadding: padding, ...list } = spacing.hint
  const color = colors.textSecondary
  switch (item.type) {
    case 'paragraph':
      return [{ text: t(item.content), color, marginBottom }]
    case 'html':
      return [{ text: markupRuns(t(item.content)), color, marginBottom }]
    case 'code': {
      const code = { font: typography.codeFont, fontSize: typography.metric.codeSize, preserveLeadingSpaces: true }
      return [
        {
          table: {
            widths: [codeWidth],
            body: [[{ text: t(item.content), ...code, fillColor: colors.white, margin: padding }]],
          },
          layout: { hLineColor: colors.problem.border, vLineColor: colors.problem.border },
          marginBottom,
        },
      ]
    }
    case 'list': {
      const title = { bold: true, color, marginTop: list.listTitleTop, marginBottom: list.listTitleBottom }
      // On the screen every element is markup.
      const ul = item.content.map((element) => ({ text: markupRuns(t(element)) }))
      return [
        ...(item.listTitle ? [{ text: markupRuns(t(item.listTitle)), ...title }] : []),
        { ul, color, marginLeft: list.listLeft, marginBottom },
      ]
    }
    default:
      return []
  }
}

export const advice = (items: HintItem[]): Content[] => [
  { text: t('Как исправить?'), bold: true, marginBottom: spacing.hint.paragraphBottom },
  ...items.flatMap(convert),
]
