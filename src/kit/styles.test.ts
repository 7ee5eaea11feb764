/*
 * Pins down the CSS strings, the split of attributes and the deep comparison that the style
 * helpers return, by plain calls with nothing mounted.
 */
import { expect, test } from 'vitest'
import {
  buildDimensionStyles,
  colorTokenValue,
  deepEqual,
  elevationShadow,
  onColorTokenValue,
  radiusStyle,
  splitInputAttrs,
} from './styles'

test('elevation', () => {
  expect(elevationShadow(1)).toBe(
    '0 2px 1px -1px var(--zui-shadow-umbra, rgba(0, 0, 0, 0.2)), ' +
      '0 1px 1px 0 var(--zui-shadow-penumbra, rgba(0, 0, 0, 0.14)), ' +
      '0 1px 3px 0 var(--zui-shadow-ambient, rgba(0, 0, 0, 0.12))',
  )
  expect(elevationShadow(24)).toMatch(/^0 11px 15px -7px .* 0 24px 38px 3px .* 0 9px 46px 8px /)
  // Levels are rounded, held between 0 and 24, and count as 0 when they are not numbers.
  for (const [level, same] of [
    [3.6, 4],
    [-2, 0],
    [30, 24],
    ['abc', 0],
  ] as const)
    expect(elevationShadow(level)).toBe(elevationShadow(same))
})

test('sizes, corners and colours', () => {
  // The string '12.5' is a bare number and gets its unit, while the empty `minHeight` leaves no
  // property behind.
  expect(buildDimensionStyles({ width: 300, maxWidth: '50%', height: '12.5', minHeight: '' })).toEqual({
    width: '300px',
    height: '12.5px',
    'max-width': '50%',
  })
  expect([true, '', 'pill', 6, '0', 'md', false].map((value) => radiusStyle(value)?.borderRadius)).toEqual([
    'var(--zui-radius-base, 4px)',
    'var(--zui-radius-base, 4px)',
    '9999px',
    '6px',
    '0',
    undefined,
    undefined,
  ])
  expect(colorTokenValue('danger')).toBe('var(--zui-color-error)')
  // A plain CSS colour passes through unchanged, but no text colour is known for it.
  expect([colorTokenValue('#abc'), onColorTokenValue('#abc')]).toEqual(['#abc', undefined])
})

test("a field's attributes", () => {
  const attrs = { id: 'a', class: 'b', 'data-x': 1, placeholder: 'p', onClick: 1, 'onUpdate:modelValue': 2, onFocus: 3 }
  const [root, input] = splitInputAttrs(attrs)
  // `onClick` is an event of the element and stays on the root; `onFocus` and the model listener
  // appear on both sides.
  expect(Object.keys(root)).toEqual(['id', 'class', 'data-x', 'onClick', 'onUpdate:modelValue', 'onFocus'])
  expect(Object.keys(input)).toEqual(['placeholder', 'onUpdate:modelValue', 'onFocus'])
})

test('equality goes deep', () => {
  expect(deepEqual({ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] })).toBe(true)
  expect(deepEqual({ a: 1 }, { a: 1, b: undefined })).toBe(false)
  // Dates have no keys to compare, so this case fails if their times are not looked at.
  expect(deepEqual(new Date(1), new Date(2))).toBe(false)
  expect(deepEqual(new Date(1), new Date(1))).toBe(true)
})
