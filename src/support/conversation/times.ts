import { formatDate } from '@/core/text/dates'
import { t } from '@/core/text/i18n'

/** How long ago a department took the ticket, in its two largest units. */
export function describeElapsed(seconds: number) {
  const minutes = Math.floor(Math.max(seconds, 0) / 60)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  const years = Math.floor(days / 365)
  if (years) return t('{0} г. {1} дн. назад', [years, days % 365])
  if (days) return t('{0} дн. {1} ч. назад', [days, hours % 24])
  if (hours) return t('{0} ч. {1} мин. назад', [hours, minutes % 60])
  return t('{0} мин. назад', [minutes])
}

/** The time of a post, and for older ones what stands behind it. */
export function describePostTime(date: Date, isAnswer: boolean, now = new Date()) {
  const dayOf = (moment: Date) => moment.toDateString()
  const yesterday = new Date(now)
  yesterday.setDate(now.getDate() - 1)
  const time = formatDate(date, 'HH:mm')
  if (dayOf(date) === dayOf(now)) return { text: time }
  return {
    text: dayOf(date) === dayOf(yesterday) ? t('Вчера') : formatDate(date, 'dd.MM.yy'),
    tooltip: isAnswer ? t('получено в {0}', [time]) : t('отправлено в {0}', [time]),
  }
}
