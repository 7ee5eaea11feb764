import { t } from '@/core/text/i18n'
import { providerNow } from '@/core/transport/serverClock'

/** Pages of a site, or checks of a page. */
export interface Progress {
  completed: number
  total: number
}

export const percentOf = ({ completed, total }: Progress) =>
  total ? Math.min(100, Math.round((completed / total) * 100)) : 0

const elapsedSince = (startedAt: string | undefined, now: number) => now - new Date(startedAt ?? now).getTime() || 0
const minutesLeft = (n: number) => `~${t('{n} минута осталась|{n} минуты осталось|{n} минут осталось', { n }, n)}`

export function siteTimeLeft({ completed, total }: Progress, startedAt: string | undefined, now = providerNow()) {
  const elapsed = elapsedSince(startedAt, now)
  if (!completed || completed >= total || elapsed < 1000) return ''
  const minutes = Math.ceil(Math.round(((total - completed) * elapsed) / completed / 1000) / 60)
  if (minutes <= 1) return t('Осталось менее 1 минуты')
  if (minutes <= 60) return minutesLeft(minutes)
  const n = Math.ceil(minutes / 60)
  return t('Осталось более {n} часа|Осталось более {n} часов', { n }, n)
}

export function pageTimeLeft({ completed, total }: Progress, startedAt: string | undefined, now = providerNow()) {
  const seconds = (elapsedSince(startedAt, now) / 1000 / Math.max(1, completed)) * (total - completed)
  if (seconds < 1) return t('Подсчет...')
  return seconds < 60 ? t('Осталось менее 1 минуты') : minutesLeft(Math.ceil(seconds / 60))
}

export function duration({ started_at = '', updated_at = '' }) {
  const n = Math.ceil((new Date(updated_at).getTime() - new Date(started_at).getTime()) / 60_000)
  return n >= 0 ? t('Выполнено за {n} минуту|Выполнено за {n} минуты|Выполнено за {n} минут', { n }, n) : ''
}
