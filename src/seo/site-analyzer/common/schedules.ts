import { t } from '@/core/text/i18n'
import type { ScheduleInterval } from '@/service-definitions/siteAnalyzer.v2'

export const scheduleOptions = (): { value: ScheduleInterval; title: string; suffix?: string }[] => [
  { value: 'NOT_SPECIFIED', title: t('Не проверять автоматически') },
  { value: 'WEEK', title: t('1 раз в неделю'), suffix: t('в неделю') },
  { value: 'TWO_WEEKS', title: t('1 раз в 2 недели'), suffix: t('в 2 недели') },
  { value: 'MONTH', title: t('1 раз в месяц'), suffix: t('в месяц') },
]

/** Whoever could not end it must know that it goes on costing money. */
export const scheduleMayStay = () => t('Автоматическая проверка могла остаться включённой')

/** Nothing while the automatic check is off. */
export const scheduleTitle = (interval: ScheduleInterval | undefined) =>
  scheduleOptions().find(({ value, suffix }) => suffix && value === interval)?.title
