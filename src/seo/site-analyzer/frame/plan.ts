import { t } from '@/core/text/i18n'
import type { PlanFeature } from '@/seo'
import { formatNumber } from '@/uikit/text/formatters'

export const planFeatures = (pageLimit: number): PlanFeature[] => [
  {
    icon: 'globe-20-outlined',
    title: `∞ ${t('сайтов в месяц')}`,
    description: t('Проверяйте любое количество сайтов'),
  },
  {
    icon: 'shieldCheckmark-20-outlined',
    title: t('Полный аудит'),
    description: t('Максимально подробная оценка с комплексным взглядом на все аспекты'),
  },
  {
    icon: 'taskList-20-outlined',
    title: t('Рекомендации по исправлению ошибок'),
    description: t(
      'Подсказки, что именно нужно сделать для улучшения сайта. Простыми словами, без лишних технических терминов',
    ),
  },
  {
    icon: 'arrowUndo-20-outlined',
    title: t('Автоматическая проверка'),
    description: t('Проверка сайта в автоматическом режиме с выбранной частотой'),
  },
  {
    icon: 'cubeSync-20-outlined',
    title: t('180 дней хранения'),
    description: t('Результаты проверок доступны в панели управления в течение 180 дней'),
  },
  {
    icon: 'appGeneric-20-outlined',
    title: t('До {0} страниц', [formatNumber(pageLimit)]),
    description: t('Проверим сайты размером до {0} страниц', [formatNumber(pageLimit)]),
  },
]
