import { expect, test } from 'vitest'
import { driveTicks, validateDriveName } from './driveRules'

test.each([
  [`  my${' '.repeat(50)}drive `, /^true$/],
  ['Ёлка-2', /^true$/],
  [' ', /обязательно/],
  ['-disk', /начинаться/],
  ['a'.repeat(46), /длинное/],
  ['my_drive', /содержать только/],
])('the name "%s"', (name, verdict) => expect(String(validateDriveName(name))).toMatch(verdict))

test.each([
  [10, [10, 250, 495, 750, 1000]],
  [0, [0, 260, 500, 760, 1000]],
])('the ticks from %i', (min_size, ticks) => {
  expect(driveTicks({ min_size, max_size: 1000, step_size: 10 })).toEqual(ticks)
})
