import type { RelatedService } from '@/addons'
import { t } from '@/core/text/i18n'
import { isPageOpen } from '@/shell/routing/access'

const tools = (): RelatedService[] => [
  {
    path: '/cloudservices/site-analyzer',
    title: t('Анализ сайта'),
    description: t('Находит ошибки, которые мешают сайту в поиске, и подсказывает, как их исправить.'),
    chips: [
      { icon: 'shieldCheckmark-20-outlined', text: t('Полный аудит') },
      { icon: 'pdfAnother-16-outlined', text: t('Отчет в PDF') },
    ],
    linkText: t('Проверить сайт'),
  },
  {
    path: '/cloudservices/sitemap',
    title: t('Карта сайта'),
    description: t('Собирает страницы сайта в файл, по которому поисковые системы находят их быстрее.'),
    chips: [
      { icon: 'document-16-outlined', text: 'XML, TXT' },
      { icon: 'renew-16-outlined', text: t('Автоматическое обновление') },
    ],
    linkText: t('Создать карту сайта'),
  },
  {
    path: '/cloudservices/rank-tracker',
    title: t('Отслеживание позиций сайтов'),
    description: t('Показывает, на каком месте сайт стоит по вашим запросам и кто его опережает.'),
    chips: [
      { icon: 'globe-16-outlined', text: t('Яндекс или Google') },
      { icon: 'chart-16-outlined', text: t('Ежедневные проверки') },
    ],
    linkText: t('Отслеживать позиции'),
  },
]

/** The other tools that are open to the customer, for `CloudservicesCommonRelatedServices`. */
export const relatedTools = (ownPath: string) => tools().filter(({ path }) => path !== ownPath && isPageOpen(path))
