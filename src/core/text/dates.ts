/**
 * Dates and times as screens show them: a time in the device's time zone, a day alone as the provider's calendar has it. So
 * "today" is `providerDay()`, never the device's date.
 */
import { providerOffset, providerZone } from '../constants'
import { providerNow } from '../transport/serverClock'
import { currentLocale } from './i18n'

type DateValue = Date | string | number | null | undefined

const serverDateTime = 'dd.MM.yyyy HH:mm:ss'
const dayOnly = /^\d{4}-\d{2}-\d{2}$/

/** A day without a time is that day everywhere; browsers would read it as UTC and show the day before west of it. */
function toDate(value: DateValue) {
  if (typeof value !== 'string') return new Date(value ?? NaN)
  return new Date(dayOnly.test(value) ? `${value}T00:00` : value.replace(/^(\S{10}) (?=\d)/, '$1T'))
}

/** "2026-12-27": the day that the provider's calendar shows at a moment, by default today's. No date, no text. */
export function providerDay(moment: DateValue = providerNow()) {
  if (!isValidDate(moment)) return ''
  if (typeof moment === 'string' && !hasZone(moment)) return formatDate(moment, 'yyyy-MM-dd')
  const date = toDate(moment)
  if (+date >= steadySince) return new Date(+date + providerOffset).toISOString().slice(0, 10)
  return new Intl.DateTimeFormat('sv', { timeZone: 'Europe/Moscow' }).format(date) // Sweden writes days as the back end does
}
/** From then on Moscow keeps to +03:00 and the day can be reckoned. Asking the browser's calendar first takes a phone 100 ms. */
const steadySince = Date.parse('2014-10-26T02:00+03:00')
const hasZone = (text: string) => /:.*(Z|[+-]\d\d:?\d\d)$/.test(text)

/** The same day as a calendar on the screen knows it: its midnight on the device's clock. */
export const providerDate = (moment?: DateValue) => toDate(providerDay(moment))

export const isValidDate = (value: DateValue) => !Number.isNaN(toDate(value).getTime())

/** Written out: for the first name of a month the browser loads all its calendars, which takes a phone 100 ms. */
const names = {
  ru: {
    MMMM: 'января февраля марта апреля мая июня июля августа сентября октября ноября декабря', // ru only
    MMM: 'янв. февр. мар. апр. мая июн. июл. авг. сент. окт. нояб. дек.', // ru only
    LLLL: 'январь февраль март апрель май июнь июль август сентябрь октябрь ноябрь декабрь', // ru only
    EEE: 'вс пн вт ср чт пт сб', // ru only
  },
  en: {
    MMMM: 'January February March April May June July August September October November December',
    MMM: 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec',
    LLLL: 'January February March April May June July August September October November December',
    EEE: 'Sun Mon Tue Wed Thu Fri Sat',
  },
}
const nameOf = (kind: keyof typeof names.ru, index: number) => names[currentLocale()][kind].split(' ')[index]!

const tokens: Record<string, (date: Date) => string | number> = {
  yyyy: (date) => date.getFullYear(),
  yy: (date) => String(date.getFullYear()).slice(-2),
  MMMM: (date) => nameOf('MMMM', date.getMonth()),
  MMM: (date) => nameOf('MMM', date.getMonth()),
  LLLL: (date) => nameOf('LLLL', date.getMonth()),
  MM: (date) => date.getMonth() + 1,
  M: (date) => date.getMonth() + 1,
  EEE: (date) => nameOf('EEE', date.getDay()),
  dd: (date) => date.getDate(),
  d: (date) => date.getDate(),
  HH: (date) => date.getHours(),
  H: (date) => date.getHours(),
  mm: (date) => date.getMinutes(),
  ss: (date) => date.getSeconds(),
}

/**
 * Patterns are made of `yyyy yy LLLL MMMM MMM MM M EEE dd d HH H mm ss`: "dd.MM.yyyy HH:mm". No date, no text. A pattern
 * without a time makes of the back end's moment the provider's day, or customers west and east of it would read another.
 */
export function formatDate(value: DateValue, pattern: string) {
  if (!isValidDate(value)) return ''
  const isDay = typeof value === 'string' && hasZone(value) && !/[Hms]/.test(pattern)
  const date = isDay ? providerDate(value) : toDate(value)
  return pattern.replace(/yyyy|yy|LLLL|M{1,4}|EEE|dd?|HH?|mm|ss/g, (token) => {
    const part = tokens[token](date)
    return typeof part === 'number' ? String(part).padStart(token.length, '0') : part
  })
}

/** A moment as the back end's records hold it. */
export const formatDateDefault = (value: DateValue) => (isValidDate(value) ? toDate(value).toISOString() : '')

/** A text of the server that is meant as UTC. What is no date comes back as it is. */
export const formatUtcDateTime = (text: string) => formatAtOffset(text, text.includes('Z') ? '' : 'Z')

/** A text of the server, whose clock stands at `providerZone` unless the text says otherwise. What is no date comes back as it is. */
export const formatServerDateTime = (text: string) => formatServerDate(text, serverDateTime)

/** The same in a pattern of `formatDate`. */
export const formatServerDate = (text: string, pattern: string) =>
  formatAtOffset(text, /Z|[+-]\d\d:\d\d$/.test(text) ? '' : providerZone, pattern)

const formatAtOffset = (text: string, offset: string, pattern = serverDateTime) =>
  formatDate((dayOnly.test(text) ? `${text}T00:00` : text) + offset, pattern) || text

/** The first and the last moment count. */
export const isDateWithin = (date: DateValue, start: DateValue, end: DateValue) =>
  toDate(date) >= toDate(start) && toDate(date) <= toDate(end)
