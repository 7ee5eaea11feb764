/** What the screens of a site and of a page read from an analysis alike. */
import { formatDate } from '@/core/text/dates'
import { toShownName } from '@/core/text/domainNames'
import { currentLocale, t } from '@/core/text/i18n'
import { warn } from '@/seo'
import type {
  AnalysisStatus,
  DomainEntry,
  FactorCounter,
  FactorStatus,
  LocalizedText,
  Page,
} from '@/service-definitions/siteAnalyzer.v2'

export const pollingInterval = 2000

export const dateTime = (time: string | undefined) => formatDate(time, 'dd.MM.yyyy HH:mm')
/** Letters beyond Latin as people read them. All else stays encoded: an address is made from it again. */
export function pathOf(page: Page | undefined) {
  const decode = (letters: string) => {
    try {
      return decodeURIComponent(letters)
    } catch {
      return letters
    }
  }
  return (page?.url?.path || '/').replace(/(%[89a-f][\da-f])+/gi, decode)
}
export const hostOf = (entry: DomainEntry | undefined) => toShownName(entry?.domain?.url?.host ?? '')

export function localized(name: LocalizedText[] | undefined) {
  const inLocale = (wanted: string) => name?.find(({ locale }) => locale === wanted)?.value
  const russian = inLocale('RU')
  return inLocale(currentLocale().toUpperCase()) ?? (russian ? t(russian) : '')
}

export const countOf = (counters: FactorCounter[] | undefined, wanted: FactorStatus) =>
  Number(counters?.find(({ status }) => status === wanted)?.count ?? 0)

/** The three results of a check, in the order of their counters. */
export const results = () =>
  [
    { status: 'PASSED', icon: 'successCircle-20-filled', color: 'text-success', title: t('Успешных проверок') },
    { status: 'FAILED', icon: 'crossCircle-20-filled', color: 'text-error', title: t('Ошибок') },
    { status: 'WARNING', icon: 'alert-20-filled', color: 'text-warning', title: t('Возможных улучшений') },
  ] as const

/** Only a finished analysis has reports; for any other the customer is told why not. */
export function allowsReports(status: AnalysisStatus | undefined) {
  if (status === 'ERROR' || status === 'CANCELLED') warn(t('Загрузка отчета незавершенных проверок недоступна'))
  else if (status === 'PROCESSING') warn(t('Дождитесь завершения текущей проверки для загрузки отчета'))
  else return true
  return false
}
