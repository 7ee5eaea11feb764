import { t } from '@/core/text/i18n'

/** "1 час 5 минут 0 секунд", or "1 ч. 5 м. 0 с."; hours and minutes only where there are any. */
export function formatDuration(total: number, form: 'long' | 'short' = 'long') {
  const hours = Math.floor(total / 3600)
  const minutes = Math.floor(total / 60) % 60
  const seconds = Math.floor(total % 60)
  const isLong = form === 'long'
  const parts = [
    hours > 0 && `${hours} ${isLong ? t('час|часа|часов', hours) : t('ч.')}`,
    minutes > 0 && `${minutes} ${isLong ? t('минута|минуты|минут', minutes) : t('м.')}`,
    `${seconds} ${isLong ? t('секунда|секунды|секунд', seconds) : t('с.')}`,
  ]
  return parts.filter(Boolean).join(' ')
}
