import { expect, test } from 'vitest'
import {
  checkDirective,
  completeDirective,
  isDirectiveAvailable,
  parseDirective,
  splitByVersion,
} from './phpDirectives'

const catalogue = [
  { name: 'memory_limit', type_value: 'integer' as const },
  { name: 'display_errors', type_value: 'boolean' as const },
  { name: 'include_path', type_value: 'string' as const },
  { name: 'xcache.stat', type_value: 'boolean' as const, available_since: '5.0', removed_in: '7.0' },
  { name: 'session.save_path', type_value: 'string' as const },
]

test.each([
  ['7.0', '8.0', '7.4', true],
  ['7.0', '8.0', '8.0', false],
  ['7.0', '8.0', '5.6', false],
  ['', '', '4.4', true],
])('known from %s until %s: in %s %s', (available_since, removed_in, version, expected) =>
  expect(isDirectiveAvailable({ available_since, removed_in }, version)).toBe(expected),
)

test.each([
  ['  ', 'Поле обязательно для заполнения'],
  ['= 5', 'Введите корректное имя директивы'],
  ['memory = 5', 'Введите корректное имя директивы'],
  ['memory_limit', 'Введите значение директивы'],
  ['memory_limit = 1.5G', 'Введите корректное значение директивы'],
  ['memory_limit = 512MB', 'Введите корректное значение директивы'],
  ['memory_limit = -1', true],
  ['memory_limit = 512m', true],
  ['display_errors = yes', 'Введите корректное значение директивы'],
  ['display_errors = Off', true],
  ['xcache.stat = Off', 'Директива несовместима с версией PHP'],
  ['session.save_path = /tmp', 'Эта директива уже была использована'],
])('%s: %s', (field, expected) =>
  expect(checkDirective(field, { catalogue, version: '7.4', hasRedisSession: true, fields: [field] })).toBe(expected),
)

test('a name stands in one field only, whatever its value', () => {
  const fields = ['memory_limit = 1G', 'memory_limit=2G']
  for (const field of fields)
    expect(checkDirective(field, { catalogue, version: '7.4', hasRedisSession: false, fields })).toBe(
      'Эта директива уже была использована',
    )
})

test('a value may hold more "=", and a version keeps only what it knows', () => {
  expect(parseDirective('include_path = .:/lib?a=b=c')).toEqual({ name: 'include_path', value: '.:/lib?a=b=c' })
  const saved = [{ name: 'xcache.stat', value: 'Off' }, { name: 'memory_limit' }, { name: 'unheard_of', value: '1' }]
  expect(splitByVersion(saved, catalogue, '8.3')).toEqual({
    available: [{ name: 'memory_limit', value: '' }],
    incompatible: [{ name: 'xcache.stat', value: 'Off' }],
  })
})

test.each([
  ['date.timezone', 'date.timezone = '],
  ['date.timezoneEurope/Moscow', 'date.timezone = Europe/Moscow'],
  ['date.timezone = Europe/Moscow', 'date.timezone = Europe/Moscow'],
  ['date.timezone=Europe/Moscow', 'date.timezone = Europe/Moscow'],
  ['log_errors=On', 'log_errors = On'],
  ['log_errors_max_len = 1024', 'log_errors_max_len = 1024'],
  ['include_path.:/lib?a=b', 'include_path = .:/lib?a=b'],
])('"%s", typed letter by letter, becomes "%s"', (typed, expected) => {
  const names = ['date.timezone', 'include_path', 'log_errors', 'log_errors_max_len']
  const typeIn = (field: string, key: string) => completeDirective(field + key, field, names)
  expect([...typed].reduce(typeIn, '').replace(/ +/g, ' ')).toBe(expected)
  expect(completeDirective('log_errors', 'log_errors = ', names)).toBe('log_errors = ') // chosen again
  expect(completeDirective('log_errors', 'log_errors_', names)).toBe('log_errors') // deleted
})
