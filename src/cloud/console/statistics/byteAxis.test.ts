import { expect, test } from 'vitest'
import { pickByteAxisStep } from './byteAxis'

test.each([
  [1024, 4, 256],
  [1024, 2, 512],
  [5000, 2, 4096],
  [1_000_000, 2, 524_288],
  [1100, 4, 1024], // not 512: the last label would be in another unit
  [1024 ** 6, 4, 1024 ** 4],
])('%d bytes in at most %d steps of %d', (max, ticks, step) => expect(pickByteAxisStep(max, ticks)).toBe(step))
