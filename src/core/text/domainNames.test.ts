import { expect, it } from 'vitest'
import { toAsciiDomain, toUnicode } from './domainNames'

it.each([
  ['почта@пример.рф', 'почта@xn--e1afmkfd.xn--p1ai'],
  ['Пример。example', 'xn--e1afmkfd.example'],
  ['Shop.example', 'Shop.example'],
])('encodes %s', (name, ascii) => expect(toAsciiDomain(name)).toBe(ascii))

it.each([
  ['xn--e1afmkfd@xn--e1afmkfd.xn--P1AI', 'xn--e1afmkfd@пример.рф'],
  ['XN--e1afmkfd.ru', 'XN--e1afmkfd.ru'],
])('decodes %s', (name, readable) => expect(toUnicode(name)).toBe(readable))

it('refuses what decodes to nothing', () => expect(() => toUnicode('xn--\u0444.ru')).toThrow(RangeError))
