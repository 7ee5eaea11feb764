import { expect, test } from 'vitest'
import { sliderTicks } from './sliderTicks'

test.each([
  [1, 16, 1, [1, 4, 8, 12, 16]],
  [1, 64, 1, [1, 16, 32, 48, 64]],
  [10, 1000, 10, [10, 250, 495, 750, 1000]],
  [0, 1000, 10, [0, 260, 500, 760, 1000]],
  [100, 200, 10, [100, 200]],
])('from %d to %d by %d', (min, max, step, ticks) => expect(sliderTicks(min, max, step)).toEqual(ticks))
