/*
 * Pins the window arithmetic of the terminal on a 1280 by 800 page: the opening rectangle, the
 * mode read back from measures, and the limits on moving, resizing and fitting.
 */
import { expect, test } from 'vitest'
import { fitInto, initialRect, modeOf, modes, moveTo, resizeTo } from './geometry'

const page = { width: 1280, height: 800 }

test('the window opens in the middle or where it was left', () => {
  expect(initialRect(page)).toEqual({ width: 600, height: 564, left: 340, top: 118 })
  expect(initialRect(page, { width: 500, left: 40 })).toEqual({ width: 500, height: 564, left: 40, top: 118 })
  expect(initialRect({ width: 360, height: 700 }, {}, false)).toEqual({ width: 360, height: 700, left: 0, top: 0 })
})

test('each mode is known by its measures', () => {
  for (const name of ['docked', 'full', 'floating'] as const) expect(modeOf(modes[name](page), page)).toBe(name)
})

test('it never leaves the page, however small that becomes', () => {
  const rect = { width: 600, height: 564, left: 340, top: 118 }
  expect(moveTo(rect, -50, 900, page)).toMatchObject({ left: 0, top: 236 })
  // The width ends at 1280 - 340 = 940 and the height at 800 - 118 = 682, since left and top stay
  // put.
  expect(resizeTo(rect, 9999, 9999, page)).toEqual({ ...rect, width: 940, height: 682 })
  expect(resizeTo(rect, -50, 10, page)).toEqual({ ...rect, width: 288, height: 160 })
  // 340 + 600 exceeds 900, so left drops to 0 and the full width fits; 118 + 564 exceeds 500, so
  // the height shrinks as well.
  expect(fitInto(rect, { width: 900, height: 500 })).toEqual({ width: 600, height: 500, left: 0, top: 0 })
})
