import { expect, test } from 'vitest'
import { validateDriveName } from './driveRules'

test.each([
  [`  my${' '.repeat(50)}drive `, /^true$/],
  ['Ёлка-2', /^true$/],
  [' ', /обязательно/],
  ['-disk', /начинаться/],
  ['a'.repeat(46), /длинное/],
  ['my_drive', /содержать только/],
])('the name "%s"', (name, verdict) => expect(String(validateDriveName(name))).toMatch(verdict))
