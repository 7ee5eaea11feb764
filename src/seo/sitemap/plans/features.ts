/*
 * Words what a sitemap plan offers, from the limits in the billing summary, and tells how many
 * free sitemaps are used first. The feature list has a fixed order and length; only the numbers
 * and the text on background work vary.
 */
import { t } from '@/core/text/i18n'
import type { PlanFeature } from '@/seo'
import type { SitemapBillingSummary } from '@/service-definitions/sitemapProtected.v1'
import { formatCount } from '@/uikit/text/formatters'

/** The sidebar and the plan page word the work in the background differently. */
export function sitemapFeatures(summary: SitemapBillingSummary, inBackground: string): PlanFeature[] {
  // Formatted once, since each number appears in both a title and a description.
  const [pages, speed] = [summary.max_pages_per_domain, summary.max_pages_per_second_speed].map(formatCount)
  return [
    {
      icon: 'appGeneric-20-outlined',
      title: `${pages} ${t('страниц')}`,
      description: t('Подходит для сайтов до {0} страниц', [pages]),
    },
    { icon: 'minimize-20-outlined', title: t('Создание в фоне'), description: inBackground },
    {
      icon: 'clock-20-outlined',
      title: t('История изменений'),
      description: t('Просматривайте и управляйте ранее созданными картами сайта'),
    },
    {
      icon: 'topSpeed-20-outlined',
      title: t('До {0} страниц в секунду', [speed]),
      description: t('Карта сайта будет создаваться со скоростью до {0} страниц в секунду', [speed]),
    },
    {
      icon: 'arrowUndo-20-outlined',
      title: t('Автоматическое обновление'),
      description: t('Обновление карты сайта происходит в автоматическом режиме с выбранной частотой'),
    },
  ]
}

/**
 * The three forms are for one, few and many, as with 1, 2 and 5. `count` is passed both to fill
 * {0} and to choose among them. Zero or less gives an empty string.
 */
export const freeComeFirst = (count: number) =>
  count > 0
    ? t(
        'Сначала будет использована {0} бесплатная карта сайта|Сначала будут использованы {0} бесплатные карты сайта|Сначала будут использованы {0} бесплатных карт сайта',
        [count],
        count,
      )
    : ''
