/** Dates and times as screens show them, in the device's time zone. */
import { currentLocale } from './i18n'

type DateValue = Date | string | number | null | undefined

const serverDateTime = 'dd.MM.yyyy HH:mm:ss'
const dayOnly = /^\d{4}-\d{2}-\d{2}$/

/** A day without a time is that day everywhere; browsers would read it as UTC and show the day before west of it. */
function toDate(value: DateValue) {
  if (typeof value !== 'string') return new Date(value ?? NaN)
  return new Date(dayOnly.test(value) ? `${value}T00:00` : value.replace(/^(\S{10}) (?=\d)/, '$1T'))
}

export const isValidDate = (value: DateValue) => !Number.isNaN(toDate(value).getTime())

const monthName = (date: Date, month: 'long' | 'short') =>
  new Intl.DateTimeFormat(currentLocale(), { day: 'numeric', month }) // beside a day Russian months change their ending
    .formatToParts(date)
    .find((part) => part.type === 'month')!.value

const tokens: Record<string, (date: Date) => string | number> = {
  yyyy: (date) => date.getFullYear(),
  yy: (date) => String(date.getFullYear()).slice(-2),
  MMMM: (date) => monthName(date, 'long'),
  MMM: (date) => monthName(date, 'short'),
  LLLL: (date) => new Intl.DateTimeFormat(currentLocale(), { month: 'long' }).format(date),
  MM: (date) => date.getMonth() + 1,
  M: (date) => date.getMonth() + 1,
  dd: (date) => date.getDate(),
  d: (date) => date.getDate(),
  HH: (date) => date.getHours(),
  H: (date) => date.getHours(),
  mm: (date) => date.getMinutes(),
  ss: (date) => date.getSeconds(),
}

/** Patterns are made of `yyyy yy LLLL MMMM MMM MM M dd d HH H mm ss`: "dd.MM.yyyy HH:mm". No date, no text. */
export function formatDate(value: DateValue, pattern: string) {
  if (!isValidDate(value)) return ''
  const date = toDate(value)
  return pattern.replace(/yyyy|yy|LLLL|M{1,4}|dd?|HH?|mm|ss/g, (token) => {
    const part = tokens[token](date)
    return typeof part === 'number' ? String(part).padStart(token.length, '0') : part
  })
}

/** For a record of the back end. */
export const formatDateDefault = (value: DateValue) => (isValidDate(value) ? toDate(value).toISOString() : '')

/** A text of the server that is meant as UTC. What is no date comes back as it is. */
export const formatUtcDateTime = (text: string) => formatAtOffset(text, text.includes('Z') ? '' : 'Z')

/** A text of the server, whose clock stands at +03:00 unless the text says otherwise. What is no date comes back as it is. */
export const formatServerDateTime = (text: string) => formatServerDate(text, serverDateTime)

/** The same in a pattern of `formatDate`. */
export const formatServerDate = (text: string, pattern: string) =>
  formatAtOffset(text, /Z|[+-]\d\d:\d\d$/.test(text) ? '' : '+03:00', pattern)

const formatAtOffset = (text: string, offset: string, pattern = serverDateTime) =>
  formatDate((dayOnly.test(text) ? `${text}T00:00` : text) + offset, pattern) || text

/** The first and the last moment count. */
export const isDateWithin = (date: DateValue, start: DateValue, end: DateValue) =>
  toDate(date) >= toDate(start) && toDate(date) <= toDate(end)
