import { expect, test } from 'vitest'
import { measured, measuredSize } from './figures'

test.each([
  [8991.907, 'МБ', '8_991,91_МБ'],
  ['55.60', '%', '55,6%'],
  [0, 'LA', '0_LA'],
  [undefined, 'LA', '—'],
  [null, '%', '—'],
  ['', 'МБ', '—'],
  ['many', '', '—'],
])('%s %s is written as %s', (value, unit, shown) => expect(measured(value, unit).replace(/\s/g, '_')).toBe(shown))

test('a size that nobody has measured is no empty one', () =>
  expect([measuredSize(0), measuredSize(null)]).toEqual(['0 Б', '—']))
