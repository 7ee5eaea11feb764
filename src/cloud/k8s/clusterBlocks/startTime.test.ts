import { expect, test } from 'vitest'
import { eraseTime, typeTime, type TimeText } from './startTime'

/** "|" is the caret. */
const read = (shown: string) => ({ text: shown.replace('|', ''), caret: shown.indexOf('|') })
const write = ({ text, caret }: TimeText) => `${text.slice(0, caret)}|${text.slice(caret)}`

test.each([
  ['|03:00', '29', '2|3:00'],
  ['|19:00', '2', '2|3:00'],
  ['|19:00', '7', '07:|00'],
  ['19|:30', '7', '19:07|'],
  ['|03:00', '184512', '18:45|'],
  ['|03:00', '1a5', '1|3:00'],
  ['03:00|', '9', '03:09|'],
])('%s typed over with %s gives %s', (before, typed, after) => expect(write(typeTime(read(before), typed))).toBe(after))

test.each([
  ['|12:34', true, '|12:34'],
  ['12:|34', true, '1|0:34'],
  ['12:34|', true, '12:3|0'],
  ['12|:34', false, '12:|04'],
  ['12:34|', false, '12:34|'],
])('%s erased (backward: %s) gives %s', (before, isBackward, after) =>
  expect(write(eraseTime(read(before), isBackward))).toBe(after),
)
