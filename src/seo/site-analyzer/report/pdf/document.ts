import type { Content, TDocumentDefinitions } from 'pdfmake/interfaces'
import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'
import { reportAddress } from '@/seo'
import type { Check } from '@/service-definitions/siteAnalyzer.v2'
import { dateTime, localized } from '../../common/analysis'
import { useFactorHints } from '../../hints/useFactorHints'
import { pageUrl, type Report } from '../report'
import { advice } from './advice'
import { checkBlock, heading, linkBox, rule, underHead } from './blocks'
import { pdfReportStyle } from './style'
import { summaryCards } from './summary'

const { colors, typography, spacing, images, background, lines, margin } = pdfReportStyle

interface Section {
  anchor: string
  title: string
  /** The chapter under which the contents list it. */
  chapter?: string
  rows: Content[]
}

/** Contents and sections are both made from this list: a reference to a missing anchor would end the whole document. */
function sectionsOf(report: Report): Section[] {
  const { hintOf } = useFactorHints(pageUrl(report), report.domain)
  const link = report.link && reportAddress(report.link)

  function blockOf({ factor_id, name, status }: Check, pages?: number) {
    const hint = hintOf(factor_id)
    if (!hint || (status !== 'PASSED' && status !== 'WARNING' && status !== 'FAILED')) return []
    const fix = status === 'PASSED' ? undefined : advice(hint.pdfBody ?? hint.body)
    return [checkBlock({ title: localized(name), status, pages, advice: fix })]
  }

  const groups = report.groups.map(({ name, checks = [] }, position) => ({
    anchor: `group_${position}`,
    title: localized(name),
    chapter: report.reportType === 'page' ? t('Рекомендации по исправлению') : t('Проверки для домена'),
    rows: checks.flatMap((check) => blockOf(check)),
  }))
  const pageChecks = (report.pageChecksData?.factors ?? []).map(({ group = '', name, checks = [] }, position, all) => ({
    // A name given twice is as fatal as a missing one.
    anchor: `page_checks_${group}${all.findIndex((other) => other.group === group) === position ? '' : `_${position}`}`,
    title: localized(name) || group,
    chapter: t('Проверки страниц'),
    rows: checks.flatMap((check) => blockOf(check, Number(check.page_count ?? 0))),
  }))

  const summary: Section = { anchor: 'summary', title: t('Общая сводка'), rows: summaryCards(report) }
  return [summary, ...groups, ...pageChecks]
    .filter(({ rows }) => rows.length)
    .map((section) =>
      link ? { ...section, rows: [...section.rows, linkBox(link, { isRounded: section === summary })] } : section,
    )
}

function cover({ reportType, address }: Report) {
  const { titleSize, titleMargin, subtitleSize, subtitleMargin } = typography.cover
  const title = reportType === 'page' ? t('Отчет по странице') : t('Отчет по сайту')
  return underHead({ svg: images.logo, width: 89, height: 40 }, [
    { text: title, bold: true, fontSize: titleSize, marginTop: titleMargin },
    { text: address, fontSize: subtitleSize, color: colors.textSecondary, marginTop: subtitleMargin },
  ])
}

function contents(sections: Section[]) {
  const { fontSize, pageNumberBold } = typography.toc
  const entry = (text: string, anchor: string, bold: boolean): Content => ({
    stack: [
      {
        columns: [
          { text: text, bold, linkToDestination: anchor },
          { width: 40, stack: [{ pageReference: anchor, bold: pageNumberBold, alignment: 'right' }] },
        ],
        fontSize,
      },
      rule(lines.toc, colors.textSecondary, spacing.tocEntryBottom),
    ],
  })
  const entries = sections.flatMap(({ anchor, title, chapter }, index) => [
    ...(chapter && chapter !== sections[index - 1]?.chapter ? [entry(chapter, anchor, true)] : []),
    entry(title, anchor, !chapter),
  ])
  return underHead(heading(t('Содержание')), entries)
}

/** The anchor stands apart from the heading, which is repeated on every page. */
const section = ({ anchor, title, chapter, rows }: Section): Content => [
  { text: title || anchor, id: anchor, color: colors.white, fontSize: 0.1, absolutePosition: { x: -1000, y: -1000 } },
  underHead(heading(title, chapter), rows),
]

const footer = (updatedAt?: string) => (page: number, pageCount: number) => {
  const labelled = (label: string, value: string) => [{ text: `${label} `, color: colors.textSecondary }, value]
  return {
    columns: [
      { text: page > 2 ? labelled(`${t('Страница')}:`, `${page} / ${pageCount}`) : '' },
      { text: labelled(t('Дата проверки:'), dateTime(updatedAt)), alignment: 'right' as const },
    ],
    fontSize: typography.metric.footerSize,
    ...spacing.footer,
  }
}

export function reportDocument(report: Report): TDocumentDefinitions {
  const sections = sectionsOf(report)
  const parts = [cover(report), contents(sections), ...sections.map(section)]
  return {
    info: { title: report.address },
    pageSize: 'A4',
    pageMargins: margin,
    defaultStyle: { font: typography.defaultFont, fontSize: typography.defaultSize, lineHeight: 1.15 },
    background: (page) =>
      page === 1
        ? [
            { svg: images.bigBackgroundImage, width: 320, absolutePosition: background.bigIconPos },
            { svg: images.smallBackgroundImage, width: 250, absolutePosition: background.smallIconPos },
          ]
        : [],
    footer: footer(report.updatedAt),
    content: parts.map((part, index): Content => ({ stack: [part], pageBreak: index ? 'before' : undefined })),
  }
}

/** File systems take 255 bytes, and a Cyrillic letter has two. */
const longestName = 110

export const reportFileName = ({ updatedAt, address }: Report) =>
  `${formatDate(updatedAt, 'dd.MM.yyyy')}-${address.replaceAll('/', '_').slice(0, longestName)}.pdf`
