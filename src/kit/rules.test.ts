/*
 * Pins down the results of the kit's plain functions for paging, date picking, the progress ring
 * and field colours. Nothing is mounted: values go in and the returned ones are compared, often
 * row by row from a table that includes edges such as a length of zero.
 */
import { CalendarDate } from '@internationalized/date'
import { expect, test } from 'vitest'
import { firstDayIn, isMonthAvailable, isYearAvailable, pickDay, weekNumber, type DatePickerMode } from './datePicker'
import { fieldColorVariables } from './fieldColors'
import { pageEntries, visibleCount } from './pagination'
import { ringGeometry } from './progress'

// Page 10 of 20 with 8 entries: the ends and gaps take four, and the four left begin at 10 -
// floor(3 / 2) = 9.
test.each([
  [1, 20, 8, '1 2 3 4 5 6 … 20'],
  [10, 20, 8, '1 … 9 10 11 12 … 20'],
  [19, 20, 8, '1 … 15 16 17 18 19 20'],
  [5, 20, 1, '5'],
  [5, 9, 3, '1 … 5 … 9'], // never fewer than the two ends, two gaps and the page itself
  [2, 3, 8, '1 2 3'],
  [1, 0, 8, ''],
])('page %i of %i with room for %i', (page, length, visible, expected) => {
  expect(
    pageEntries(page, 1, length, visible)
      .map((entry) => entry ?? '…')
      .join(' '),
  ).toBe(expected)
})

test('as many pages as fit, also before anything is measured', () => {
  // The window stands in for the missing width: 360 / 58 - 3 floors to 3, and a count above 1
  // gains one, giving 4.
  expect(visibleCount(undefined, { width: 0, entry: 0, arrows: 2 }, 360)).toBe(4)
  expect(visibleCount(undefined, { width: 440, entry: 44, arrows: 2 }, 1280)).toBe(8)
  expect(visibleCount(7, { width: 440, entry: 44, arrows: 2 }, 1280)).toBe(8)
  // There is room for 220 / 44 - 4 = 1 entry, but a count above 1 is never cut below 2.
  expect(visibleCount(7, { width: 220, entry: 44, arrows: 4 }, 1280)).toBe(2)
})

const may = (day: number) => new CalendarDate(2025, 5, day)
// A second pick fills the range in between, in order, whichever end came first; a third begins a
// new range. With a number as the mode, picks beyond that many are ignored.
test.each<[DatePickerMode, number[], number[]]>([
  ['range', [10, 3], [3, 4, 5, 6, 7, 8, 9, 10]],
  ['range', [10, 3, 20], [20]],
  ['range', [10, 10], []],
  [true, [1, 5, 1], [5]],
  [2, [1, 5, 9], [1, 5]],
  [false, [1, 5], [5]],
])('days of mode %s after picking %j', (mode, picks, expected) => {
  const days = picks.reduce<CalendarDate[]>((chosen, day) => pickDay(chosen, may(day), mode), [])
  expect(days.map(({ day }) => day)).toEqual(expected)
})

test('limits of months and years', () => {
  // `Date` counts months from 0, so the limit is 15 March, whereas `CalendarDate` above counts
  // them from 1.
  expect(isYearAvailable(2026, { max: new Date(2025, 2, 15) })).toBe(false)
  expect(isYearAvailable(2025, { max: new Date(2025, 2, 15) })).toBe(true)
  const allowedDates = (date: Date) => date.getFullYear() === 2025 && date.getMonth() === 1
  expect([2024, 2025].map((year) => isYearAvailable(year, { allowedDates }))).toEqual([false, true])
  expect([0, 1, 2].map((month) => isMonthAvailable(2025, month, { allowedDates }))).toEqual([false, true, false])
  expect(['ru', 'en', 'en-GB', 'ar-AE'].map(firstDayIn)).toEqual([1, 0, 1, 6])
  // 3 January 2021 is a Sunday and still belongs to the last ISO week of 2020.
  expect([new CalendarDate(2021, 1, 3), new CalendarDate(2020, 12, 31), may(10)].map(weekNumber)).toEqual([53, 53, 19])
})

test('the ring stays inside its element, and its round ends leave the gap open', () => {
  const ring = { modelValue: 50, size: 'default', width: 4, rounded: false }
  const { view, stroke, circumference, offset } = ringGeometry(ring, 0)
  // The stroke takes 4 / 32 of the diameter, so the square is 2 * 20 / 0.875 = 45.71 wide; the
  // offset is half the circumference.
  expect([view, stroke, offset].map((value) => value.toFixed(2))).toEqual(['45.71', '5.71', '62.83'])
  expect(ringGeometry({ ...ring, rounded: true }, 0).offset).toBeCloseTo(offset + stroke)
  // 150 is clamped to 100, and a full ring gets no allowance for round ends.
  expect(ringGeometry({ ...ring, rounded: true, modelValue: 150 }, 0).offset).toBe(0)
  // A value that is not a number counts as 0, which leaves the whole ring empty.
  expect(ringGeometry({ ...ring, modelValue: 'x' }, 0).offset).toBe(circumference)
})

test.each([
  [{ rounded: '12' }, { '--zui-input-radius': '12px' }],
  [{ rounded: '1rem' }, { '--zui-input-radius': '1rem' }],
  [{ rounded: true }, { '--zui-input-radius': '9999px' }],
  [{ density: 'comfortable' }, { '--zui-input-height': '48px' }],
  [{ density: 'comfortable', size: 'sm' }, {}],
  [{ color: 'danger' }, { '--zui-input-focus-border': 'var(--zui-color-error)' }],
])('field look %j', (look, variables) => expect(fieldColorVariables(look)).toEqual(variables))
