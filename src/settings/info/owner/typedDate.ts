import { formatDate } from '@/core/text/dates'

export const formatTypedDate = (date: Date) => formatDate(date, 'dd.MM.yyyy')

/** The day that "14.03.1988" names; nothing for any other text, for a day that the calendar lacks or a year like 0203. */
export function parseTypedDate(text: string) {
  const [, day, month, year] = (/^(\d\d?)\.(\d\d?)\.(\d{4})$/.exec(text.trim()) ?? []).map(Number)
  const date = new Date(year, month - 1, day)
  const isReal = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day
  return isReal && year >= 1900 ? date : undefined
}

/** With two digits for day and month; empty for what is no date. */
export function tidyTypedDate(text: string) {
  const date = parseTypedDate(text)
  return date ? formatTypedDate(date) : ''
}
