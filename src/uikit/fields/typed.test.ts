import { expect, test } from 'vitest'
import { readHost, readNumber, readPhone, trimmed } from './typed'

test.each([
  ['1 200,00', 0, 1200],
  ['1\u00A0200,50 ₽', 2, 1200.5],
  ['1,200.50', 2, 1200.5],
  ['₽1 200.50', 2, 1200.5],
  ['1 200 р.', 0, 1200],
  ['1.200.300', 0, 1_200_300],
  [' 80,5 ', 2, 80.5],
  ['80,5', 0, undefined],
  ['80.555', 2, undefined],
  ['0.125', 3, 0.125],
  ['1,200', 2, undefined],
  ['12 34', 0, undefined],
  ['−300', 0, -300],
  ['007', 0, 7],
  ['1e3', 0, undefined],
  ['5%', 0, 5],
  ['1200.', 0, 1200],
  ['10.0.0.5', 2, undefined],
  ['', 0, undefined],
  [null, 0, undefined],
])('"%s" with up to %s digits behind the comma is %s', (typed, fraction, value) =>
  expect(readNumber(typed, fraction)).toBe(value),
)

test.each([
  ['https://www.Кофейня.рф/menu?x=1', 'www.кофейня.рф'],
  [' ns1.other-host.example. ', 'ns1.other-host.example'],
  ['ftp://user:secret@shop.ru:21/', 'shop.ru'],
  ['shop.ru:8080', 'shop.ru'],
  ['*.shop.ru', '*.shop.ru'],
  ['http://10.0.0.1:8080/x', '10.0.0.1'],
  ['2001:db8::5', '2001:db8::5'],
  ['shop ru', 'shop ru'],
])('"%s" leads to %s', (typed, host) => expect(readHost(typed)).toBe(host))

test.each([
  ['8 (921) 555-01-10', '+79215550110'],
  ['+7 921 555-01-10', '+79215550110'],
  ['79215550110', '+79215550110'],
  ['+8 921 555-01-10', '+79215550110'],
  ['+7 8 (921) 555-01-10', '+79215550110'],
  ['+84 91 234 56 78', '+84912345678'],
  ['+81 3 1234 5678', '+81312345678'],
  ['375291234567', '+375291234567'],
  ['+7 812 555-01-10 доб. 12', '+7 812 555-01-10 доб. 12'],
  [' ', ''],
])('"%s" is the number %s', (typed, number) => expect(readPhone(typed)).toBe(number))

test('blanks come along with what is pasted', () => expect(trimmed('\u200B 203.0.113.9\u00A0\n')).toBe('203.0.113.9'))
