import { CalendarDate, getLocalTimeZone, toCalendarDate, type DateValue } from '@internationalized/date'

export type DatePickerMode = boolean | number | 'range'
type Allowed<Value> = readonly Value[] | ((value: Value) => boolean) | undefined

/** Days travel as dates at midnight of the device, and count as days of the calendar in here. */
export const toDay = (date: Date) => new CalendarDate(date.getFullYear(), date.getMonth() + 1, date.getDate())
export const toDate = (day: DateValue) => toCalendarDate(day).toDate(getLocalTimeZone())

const startingOn: Record<number, string> = {
  0:
    'AG AS BD BR BS BT BW BZ CA CO DM DO ET GT GU HK HN ID IL IN JM JP KE KH KR LA MH MM MO MT MX MZ NI NP PA PE PH ' +
    'PK PR PY SA SG SV TH TT TW UM US VE VI WS YE ZA ZW PT',
  6: 'AE AF BH DJ DZ EG IQ IR JO KW LY OM QA SD SY',
  5: 'MV',
  1:
    'AI AL AM AR AU AZ BA BM BN BY CL CM CN CR CY EC GE HR KG KZ LB LK LV MD ME MK MN MY NZ RO RS SI TJ TM TR UA UY ' +
    'UZ VN XK AD AN AT AX BE BG CH CZ DE DK EE ES FI FJ FO FR GB GF GP GR HU IE IS IT LI LT LU MC MQ NL NO PL RE RU ' +
    'SE SK SM VA',
}
/** First day of the week (0: Sunday) where the locale's last two letters name a region or a language alike. */
export function firstDayIn(locale: string) {
  const region = locale.slice(-2).toUpperCase()
  return Number(Object.keys(startingOn).find((day) => startingOn[Number(day)]!.split(' ').includes(region)) ?? 0)
}

function daysBetween(from: CalendarDate, to: CalendarDate) {
  const days = [from]
  while (days.at(-1)!.compare(to) < 0) days.push(days.at(-1)!.add({ days: 1 }))
  return days
}

/** The chosen days after one more was picked. */
export function pickDay(days: CalendarDate[], picked: CalendarDate, mode: DatePickerMode): CalendarDate[] {
  if (mode === 'range') {
    const [start] = days
    if (!start || days.length > 1) return [picked] // nothing yet, or a complete range: a new one begins
    const order = picked.compare(start)
    if (order === 0) return []
    return order < 0 ? daysBetween(picked, start) : daysBetween(start, picked)
  }
  if (!mode) return [picked]
  const others = days.filter((day) => day.compare(picked) !== 0)
  if (others.length < days.length) return others
  return typeof mode === 'number' && days.length >= mode ? days : [...days, picked]
}

const passes = <Value>(value: Value, allowed: Allowed<Value>, isSame: (a: Value, b: Value) => boolean) => {
  if (typeof allowed === 'function') return allowed(value)
  return !allowed?.length || allowed.some((other) => isSame(value, other))
}
const isRestricted = (allowed: readonly unknown[] | ((value: never) => boolean) | undefined) =>
  typeof allowed === 'function' || !!allowed?.length
const isSameNumber = (a: number, b: number) => a === b

export interface DateLimits {
  min?: Date
  max?: Date
  allowedDates?: Allowed<Date>
  allowedMonths?: Allowed<number>
  allowedYears?: Allowed<number>
}

export const isDayAllowed = (day: DateValue, { allowedDates }: DateLimits) =>
  passes(toDate(day), allowedDates, (a, b) => toDay(a).compare(toDay(b)) === 0)

const hasAllowedDay = (from: CalendarDate, to: CalendarDate, limits: DateLimits) => {
  for (let day = from; day.compare(to) <= 0; day = day.add({ days: 1 })) if (isDayAllowed(day, limits)) return true
  return false
}

/** `month` counts from 0. */
export function isMonthAvailable(year: number, month: number, limits: DateLimits) {
  if (isRestricted(limits.allowedMonths)) return passes(month, limits.allowedMonths, isSameNumber)
  if (!isRestricted(limits.allowedDates)) return true
  const first = new CalendarDate(year, month + 1, 1)
  return hasAllowedDay(first, first.add({ months: 1 }).subtract({ days: 1 }), limits)
}

export function isYearAvailable(year: number, limits: DateLimits) {
  if (!passes(year, limits.allowedYears, isSameNumber)) return false
  const [first, last] = [new CalendarDate(year, 1, 1), new CalendarDate(year, 12, 31)]
  const min = limits.min && toDay(limits.min)
  const max = limits.max && toDay(limits.max)
  if ((min && last.compare(min) < 0) || (max && first.compare(max) > 0)) return false
  if (!isRestricted(limits.allowedDates)) return true
  return hasAllowedDay(min && min.compare(first) > 0 ? min : first, max && max.compare(last) < 0 ? max : last, limits)
}

/** The ISO number of the week that holds the day: that of its Thursday. */
export function weekNumber(day: DateValue) {
  const weekday = toCalendarDate(day).toDate('UTC').getUTCDay()
  const thursday = toCalendarDate(day).add({ days: 4 - (weekday || 7) })
  const yearStart = new CalendarDate(thursday.year, 1, 1)
  return Math.floor((thursday.toDate('UTC').getTime() - yearStart.toDate('UTC').getTime()) / 604_800_000) + 1
}
