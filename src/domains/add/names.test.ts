import { expect, test } from 'vitest'
import { canBeAdded, suggestEndings, toEntries } from './names'

test('a name counts once, however it is written', () => {
  expect(toEntries(['a.ru;', ' HTTPS://A.ru/, a.ru\nxn--e1afmkfd.xn--p1ai Пример.РФ,'])).toEqual(['a.ru', 'пример.рф'])
})

test.each([
  ['пример.рф', true],
  ['*.shop.ru', true],
  ['*.shop.spb.ru', true],
  ['*.a.other.ru', false],
  ['*.a.b.c.spb.ru', false],
  ['*.ru', false],
  ['shop', false],
])('%s can be added: %s', (name, can) => {
  expect(canBeAdded(name, new Set(['ru', 'spb.ru', 'b.c.spb.ru']))).toBe(can)
})

test.each([
  ['a.', ['ru', 'org', 'com', 'shop.ru']],
  ['я.', ['рф', 'дети', 'shop.ru']],
  ['a.s', ['su', 'spb.ru', 'shop.ru']],
  ['я.s', ['shop.ru']],
  ['*.', ['shop.ru']],
  ['*.a.s', ['su', 'spb.ru']],
])('%s may end in %j', (search, endings) => {
  const sources = { zones: ['spb.ru', 'su', 'ru', 'рф'], accountNames: ['shop.ru'], isSNG: true }
  expect(suggestEndings(search, sources)).toEqual(endings)
})
