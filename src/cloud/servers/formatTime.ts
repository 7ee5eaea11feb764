import { formatDate } from '@/core/text/dates'

/** Of a snapshot, a copy, an image or an order. No date, no text. */
export const formatTime = (date?: string) => formatDate(date, 'dd.MM.yyyy HH:mm')

/** To order by; no date is the oldest. */
export const timeOf = (date = '') => Date.parse(date) || 0
