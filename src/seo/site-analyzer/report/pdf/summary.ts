/*
 * Builds the cards that sum up a report in the PDF, as two rows of pdfmake columns. A page is
 * summed up by counting its own checks by status, a site by the page totals that came with it.
 * Both end with the same row of errors and warnings, and differ in what stands above it.
 */
import type { Content } from 'pdfmake/interfaces'
import { t } from '@/core/text/i18n'
import { allChecks, countChecks, type Report } from '../report'
import { card, pagesCount, type FinalStatus } from './blocks'
import { pdfReportStyle } from './style'

const { colors, layout } = pdfReportStyle
const { small, large } = pdfReportStyle.cards.heights

const row = (...columns: Content[]): Content => ({ columns, columnGap: layout.columnGap })
/**
 * The default is met only by a page without a score, which shows "0 / 100"; a site without one
 * gets no score card at all.
 */
const scoreCard = (score = 0) =>
  card({ title: `${score} / 100`, subtitle: t('Общая оценка'), color: colors.lightGray, height: large })
const problemRow = (errors: string, warnings: string) =>
  row(
    card({ title: errors, subtitle: t('С ошибками'), color: colors.redCard, height: small, icon: 'FAILED' }),
    card({
      title: warnings,
      subtitle: t('С возможными улучшениями'),
      color: colors.orangeCard,
      height: small,
      icon: 'WARNING',
    }),
  )

function pageCards(report: Report) {
  function checks(status: FinalStatus) {
    // The count goes to `t` twice: once to fill {0} and once to choose the plural form.
    const count = countChecks(allChecks(report), status)
    return t('{0} проверка|{0} проверки|{0} проверок', [count], count)
  }
  const passed = card({
    title: checks('PASSED'),
    subtitle: t('Пройдено успешно'),
    color: colors.greenCard,
    height: large,
  })
  return [row(scoreCard(report.score), passed), problemRow(checks('FAILED'), checks('WARNING'))]
}

/**
 * Without `pageChecksData` the totals are undefined, and `pagesCount` has to cope with that.
 */
function siteCards({ score, pageChecksData: pages = {} }: Report) {
  const totals = [
    card({
      title: pagesCount(pages.total_pages),
      subtitle: t('Всего проверено'),
      color: colors.darkCard,
      height: small,
    }),
    card({
      title: pagesCount(pages.pages_without_errors),
      subtitle: t('Без ошибок'),
      color: colors.greenCard,
      height: small,
    }),
  ]
  // With a score, the two small totals are stacked beside the large card; without one they share
  // the row, so no gap is left.
  return [
    score == null ? row(...totals) : row(scoreCard(score), { stack: totals }),
    problemRow(pagesCount(pages.pages_with_errors), pagesCount(pages.pages_with_warnings)),
  ]
}

export const summaryCards = (report: Report) => (report.reportType === 'page' ? pageCards(report) : siteCards(report))
