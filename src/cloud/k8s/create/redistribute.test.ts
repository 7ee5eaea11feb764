import { expect, test } from 'vitest'
import { redistribute } from './redistribute'

test.each([
  [[4, 4, 4], 9, [3, 3, 3]],
  [[3, 5, 1], 6, [3, 2, 1]],
  [[4, 4, 4], 4, [1, 1, 2]],
  [[1, 1], 1, [1, 1]],
  [[2, 2], 8, [2, 2]],
])('%j in a network for %i nodes become %j', (counts, max, fitted) => expect(redistribute(counts, max)).toEqual(fitted))
