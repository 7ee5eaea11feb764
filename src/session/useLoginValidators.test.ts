import { expect, test } from 'vitest'
import { useLoginValidators } from './useLoginValidators'

const { validateLogin, validatePassword, validateEqualPasswords } = useLoginValidators()

test.each([
  ['ab', true],
  [' User.Name-1_2 ', true],
  ['a,"b c', true],
  ['a'.repeat(16), true],
  ['a'.repeat(17), false],
  ['a', false],
  ['логин', false],
  ['a@b', false],
  ['  ', false],
])('login %j: %s', (login, passes) => expect(validateLogin(login) === true).toBe(passes))

test.each([
  ['1234567', false],
  ['12345678 ', false],
  ['12345678', true],
  ['пароль с\nпробелом', true],
  ['я'.repeat(64), true],
  ['я'.repeat(65), false],
])('password %j: %s', (password, passes) => expect(validatePassword(password) === true).toBe(passes))

test('equal passwords', () => {
  expect(validateEqualPasswords(['secret', 'secret'])).toBe(true)
  expect(validateEqualPasswords(['secret', 'Secret'])).toBe('Пароли должны совпадать.')
})
