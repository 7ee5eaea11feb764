import { isFeatureEnabled } from '@/core/features'
import { t } from '@/core/text/i18n'
import { asciiHost } from '@/seo'
import type { Order, PublishedSitemap, Schedule, ScheduleInterval } from '@/service-definitions/sitemapProtected.v1'

export const isRunning = ({ status }: Order) =>
  status === 'PENDING' || status === 'PROCESSING' || status === 'GENERATING'

/** What was typed or pasted, down to the bare host. */
export const normalizeSitemapDomain = (address = '') =>
  address
    .toLowerCase()
    .replace(/[,\s]/g, '')
    .replace(/^https?:\/\//, '')
    .replace(/^www\./, '')
    .replace(/\/.*/, '')

/** The back end may keep a name in either spelling. */
export const isSameSite = (one?: string, other?: string) =>
  asciiHost(normalizeSitemapDomain(one)) === asciiHost(normalizeSitemapDomain(other))

/**
 * A function, so the texts are translated at each call. `activeInterval` takes an option without a
 * suffix for "no updates", so a new interval needs one.
 */
export const intervalOptions = (): { value: ScheduleInterval; title: string; suffix?: string }[] => [
  { value: 'NOT_SPECIFIED', title: t('Не обновлять автоматически') },
  { value: 'DAILY', title: t('1 раз в день'), suffix: t('в день') },
  { value: 'WEEKLY', title: t('1 раз в неделю'), suffix: t('в неделю') },
  { value: 'TWO_WEEKS', title: t('1 раз в 2 недели'), suffix: t('в 2 недели') },
  { value: 'MONTHLY', title: t('1 раз в месяц'), suffix: t('в месяц') },
]

/** Absent while the sitemap is not updated by itself. */
export const activeInterval = (schedule?: Schedule) =>
  intervalOptions().find(({ value, suffix }) => suffix && value === schedule?.interval)

/**
 * An index is preferred as the main file, and a plain XML is the fallback. With the feature off,
 * `main` is undefined and `parts` empty.
 */
export function publishedFiles(sitemap?: PublishedSitemap) {
  const files = isFeatureEnabled('sitemap-publication') ? (sitemap?.files ?? []) : []
  const ofType = (wanted: string) => files.filter(({ type }) => type === wanted)
  return { main: ofType('XML_INDEX').at(0) ?? ofType('XML').at(0), parts: ofType('XML_PART') }
}
