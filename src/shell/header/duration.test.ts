import { expect, test } from 'vitest'
import { formatDuration } from './duration'

test.each([
  [0, '0 секунд', '0 с.'],
  [61, '1 минута 1 секунда', '1 м. 1 с.'],
  [7202, '2 часа 2 секунды', '2 ч. 2 с.'],
])('%d seconds in words', (seconds, long, short) => {
  expect(formatDuration(seconds)).toBe(long)
  expect(formatDuration(seconds, 'short')).toBe(short)
})
