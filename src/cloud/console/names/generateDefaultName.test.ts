import { expect, test } from 'vitest'
import { generateDefaultName } from './generateDefaultName'
import { adjectives, nouns } from './words'

test.each([
  [10, false, 'Quiet Lake'],
  [10, true, 'quiet-lake'],
  [9, false, ''],
  [0, false, ''],
])('a name of at most %i characters, slug: %s', (maxLength, slug, name) => {
  expect(generateDefaultName(maxLength, [['Quiet', 'Unhurried'], ['Lake']], slug)).toBe(name)
})

test('the built-in words can name a bucket', () => {
  expect([...adjectives, ...nouns].filter((word) => !/^[A-Z][a-z]+$/.test(word))).toEqual([])
  expect(generateDefaultName(25)).toMatch(/^\w+ \w+$/)
})
