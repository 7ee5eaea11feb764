import { t } from '@/core/text/i18n'
import type { PlanFeature } from '@/seo'

export const trackerFeatures = (maxPosition: number): PlanFeature[] => [
  {
    icon: 'book-20-outlined',
    title: t('∞ ключевых слов'),
    description: t('Добавляйте любое количество ключевых слов'),
  },
  {
    icon: 'globeLocation-20-outlined',
    title: t('Все страны и регионы'),
    description: t('Проверяйте позиции в любом регионе'),
  },
  { icon: 'globe-20-outlined', title: t('Яндекс или Google'), description: t('Данные по двум поисковым системам') },
  {
    icon: 'pulse-20-outlined',
    title: `${t('Отслеживание до Топ')}-${maxPosition}`,
    description: t('Позиции в первых {0} результатах выдачи', [maxPosition]),
  },
  {
    icon: 'arrowUndo-20-outlined',
    title: t('Ежедневные проверки'),
    description: t('Проверки запускаются автоматически каждый день'),
  },
  {
    icon: 'mail-20-outlined',
    title: t('Уведомления об изменении позиций'),
    description: t('Сообщаем, если позиции снижаются'),
  },
]
