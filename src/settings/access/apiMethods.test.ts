import { expect, test } from 'vitest'
import { validateApiPassword } from './apiMethods'

test.each([
  ['abcde', false],
  ['  abcde  ', false],
  ['abcdef ', false],
  ['a'.repeat(64), true],
  ['a'.repeat(65), false],
  ['parolЬ12', false],
  ['a b./<>?;:"\'`!@#$%^&*()[]{}_+=|\\-,~', true],
])('the API password %s is accepted: %s', (password, isAccepted) => {
  expect(validateApiPassword(password) === true).toBe(isAccepted)
})
