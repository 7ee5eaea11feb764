import { describe, expect, it } from 'vitest'
import { readServerClock } from '../transport/serverClock'
import { formatDate, formatServerDateTime, formatUtcDateTime, isDateWithin, providerDate, providerDay } from './dates'

/** What the device's clock shows at a moment, whatever the zone the tests run in. */
const local = (moment: string) => formatDate(new Date(moment), 'dd.MM.yyyy HH:mm:ss')

describe('dates', () => {
  it.each([
    ['2026-03-09', 'dd.MM.yyyy', '09.03.2026'],
    ['2026-03-09 07:05:03', 'd.M.yy H:mm:ss', '9.3.26 7:05:03'],
    [new Date(2026, 4, 9, 17, 5), 'dd MMMM yyyy, HH:mm', '09 мая 2026, 17:05'],
    [new Date(2026, 7, 9), 'EEE, d MMM, LLLL', 'вс, 9 авг., август'],
    [undefined, 'dd.MM.yyyy', ''],
    ['soon', 'dd.MM.yyyy', ''],
  ])('writes %s as %s', (value, pattern, shown) => expect(formatDate(value, pattern)).toBe(shown))

  it.each([
    ['2026-03-09 12:00:00', '2026-03-09T09:00:00Z'],
    ['2026-03-09T12:00:00+05:00', '2026-03-09T07:00:00Z'],
    ['2026-03-09T12:00:00Z', '2026-03-09T12:00:00Z'],
    ['2026-03-09', '2026-03-08T21:00:00Z'],
  ])('reads the server time %s', (text, moment) => expect(formatServerDateTime(text)).toBe(local(moment)))

  it('reads UTC without its mark and leaves alone what is no date', () => {
    expect(formatUtcDateTime('2026-03-09 12:00:00')).toBe(local('2026-03-09T12:00:00Z'))
    expect(formatUtcDateTime('never')).toBe('never')
    expect(formatServerDateTime('')).toBe('')
  })

  it.each([
    ['2026-03-09T20:59:59Z', '2026-03-09'],
    ['2026-03-09T21:00:00Z', '2026-03-10'],
    ['2026-03-09T23:30:00-05:00', '2026-03-10'],
    [Date.parse('2026-03-09T22:00:00Z'), '2026-03-10'],
    ['2026-03-09 23:30:00', '2026-03-09'],
    ['2026-03-09', '2026-03-09'],
    ['never', ''],
  ])("%s falls on the provider's %s", (moment, day) => {
    expect(providerDay(moment)).toBe(day)
    expect(formatDate(providerDate(moment), 'yyyy-MM-dd HH:mm')).toBe(day && `${day} 00:00`)
    if (typeof moment === 'string') expect(formatDate(moment, 'yyyy-MM-dd')).toBe(day)
  })

  it("knows today by the provider's clock, not by the device's", () => {
    readServerClock(new Headers({ date: 'Tue, 10 Mar 2026 21:30:00 GMT' }))
    expect(providerDay()).toBe('2026-03-11')
  })

  it('counts both ends of a period', () => {
    expect(isDateWithin('2026-03-09', '2026-03-09', '2026-03-10')).toBe(true)
    expect(isDateWithin('2026-03-11', '2026-03-09', '2026-03-10')).toBe(false)
  })
})
