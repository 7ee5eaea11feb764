import type { Content, CustomTableLayout, TableCell } from 'pdfmake/interfaces'
import { t } from '@/core/text/i18n'
import { formatNumber } from '@/uikit/text/formatters'
import { pdfReportStyle } from './style'

const { colors, typography, spacing, icons, images, layout, lines, button, contentWidth, halfWidth } = pdfReportStyle

export type FinalStatus = 'PASSED' | 'FAILED' | 'WARNING'

const none = () => 0
const bare: CustomTableLayout = {
  hLineWidth: none,
  vLineWidth: none,
  paddingLeft: none,
  paddingRight: none,
  paddingTop: none,
  paddingBottom: none,
}

export const pagesCount = (count = 0) =>
  t('{0} страница|{0} страницы|{0} страниц', [formatNumber(count)], Number(count))

export const rule = (lineWidth: number, lineColor: string, marginBottom: number): Content => ({
  canvas: [{ type: 'line', x1: 0, y1: 0, x2: contentWidth(), y2: 0, lineWidth, lineColor }],
  margin: [0, 5, 0, marginBottom],
})

/** `head` is repeated on every page that the rows need. No row is split that fits on one page. */
export const underHead = (head: Content, rows: Content[]): Content => ({
  table: {
    widths: [contentWidth()],
    headerRows: 1,
    dontBreakRows: true,
    body: [
      [{ stack: [head, rule(lines.section, colors.primary, spacing.sectionHeaderBottom)] }],
      ...rows.map((row) => [row]),
    ],
  },
  layout: bare,
})

export const heading = (title: string, aside = ''): Content => ({
  columns: [
    { text: title, bold: true, fontSize: typography.groupHeaderSize },
    { text: aside, width: 'auto', color: colors.textMuted, marginTop: 6 },
  ],
  columnGap: layout.columnGap,
})

/** Content on a coloured rectangle of a fixed size. */
function plate(content: Content[], shape: { w: number; h: number; r: number; color: string }): Content {
  const { paddingX, paddingY } = spacing.card
  const padded: TableCell = { stack: content, margin: [paddingX, paddingY, paddingX, 0] }
  return {
    stack: [
      { canvas: [{ type: 'rect', x: 0, y: 0, ...shape }], marginBottom: -shape.h },
      { table: { widths: [shape.w], heights: [shape.h], body: [[padded]] }, layout: bare },
    ],
    marginBottom: layout.columnGap,
  }
}

interface Card {
  title: string
  subtitle: string
  color: string
  height: number
  icon?: FinalStatus
}

export function card({ title, subtitle, color, height, icon }: Card): Content {
  const white = color === colors.darkCard ? colors.white : undefined
  const figure = { text: title, bold: true, fontSize: typography.metric.mainSize, color: white }
  return plate(
    [
      {
        columns: icon ? [{ svg: images[icon], width: icons.size, marginTop: 1 }, figure] : [figure],
        columnGap: icons.iconTextGap,
        marginBottom: spacing.card.titleBottom,
        lineHeight: 1,
      },
      { text: subtitle, fontSize: typography.metric.subSize, color: white ?? colors.textSecondary },
    ],
    { w: halfWidth(), h: height, r: layout.cardRadius, color },
  )
}

export const linkBox = (link: string, { isRounded = false } = {}) =>
  plate(
    [
      { text: `${t('Скачать')} XLSX`, link, decoration: 'underline', ...button.link },
      { text: t('Содержит список страниц с выявленными проблемами'), link, color: colors.textSecondary },
      { text: link, color: colors.textSecondary, ...button.url },
    ],
    { w: contentWidth(), h: button.height, r: isRounded ? button.roundedRadius : 0, color: button.fill },
  )

function countColumn(status: FinalStatus, count: number): Content {
  const outcome =
    status === 'PASSED'
      ? t('Прошла проверку|Прошли проверку|Прошли проверку', count)
      : t('Не прошла проверку|Не прошли проверку|Не прошли проверку', count)
  return {
    stack: [
      { text: pagesCount(count), bold: true },
      { text: outcome, noWrap: true, color: colors.textSecondary },
    ],
    alignment: 'right',
  }
}

export function checkBlock(check: { title: string; status: FinalStatus; pages?: number; advice?: Content[] }): Content {
  const { headerX, headerY, bodyX, bodyY, outerBottom } = spacing.problemTable
  const head: TableCell = {
    columns: [
      { svg: images[check.status], width: icons.statusSize },
      { text: check.title, bold: true },
      ...(check.pages === undefined ? [] : [{ width: 110, stack: [countColumn(check.status, check.pages)] }]),
    ],
    columnGap: icons.iconTextGap,
    fillColor: colors.problem.headerFill,
    margin: [headerX, headerY],
  }
  const body: TableCell[][] = check.advice
    ? [[{ stack: check.advice, fillColor: colors.problem.bodyFill, margin: [bodyX, bodyY] }]]
    : []
  return { table: { widths: [contentWidth()], body: [[head], ...body] }, layout: bare, marginBottom: outerBottom }
}
