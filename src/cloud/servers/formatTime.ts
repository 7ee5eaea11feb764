import { formatDate } from '@/core/text/dates'

/** When a snapshot, a copy, an image or an order was made; empty without a date. */
export const formatTime = (date?: string) => formatDate(date, 'dd.MM.yyyy HH:mm')

/** The same as a number to sort by. Without a date it counts as the oldest. */
export const timeOf = (date = '') => Date.parse(date) || 0
