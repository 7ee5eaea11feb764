import { describe, expect, it } from 'vitest'
import * as validators from './validators'

const rules = validators.useValidators()
const { validateRequired, validatePhoneOptional, validateMaxLength, validateRegex, validateUrl } = rules

describe('rules', () => {
  const required = 'Поле обязательно для заполнения'
  const https = 'Введите корректный URL, начинающийся с https://.'
  it.each([
    [validateRequired, 0, true],
    [validateRequired, 'a', true],
    [validateRequired, '   ', required],
    [validateRequired, null, required],
    [validateRequired, NaN, required],
    [rules.validatePhone, ' +7999', true],
    [rules.validatePhone, '8999', 'Введите номер в формате +79991234567'],
    [rules.validatePhone, '8 (029) 123-45-67', 'Введите номер в формате +79991234567'],
    [validatePhoneOptional, ' ', true],
    [validatePhoneOptional, '8999', 'Введите номер в формате +79991234567'],
    [validateMaxLength(5), '12345', true],
    [validateMaxLength(5), '123456', 'Максимум 5 символов'],
    [validateRegex(/^a$/), '', true],
    [validateRegex(/^a$/), 'b', 'Поле невалидно'],
    [validateRegex(/^a$/, 'Не то'), 'b', 'Не то'],
    [validateUrl(), '', true],
    [validateUrl(), 'http://a.ru', true],
    [validateUrl(), 'word', 'Введите корректный URL'],
    [validateUrl({ protocol: 'https:' }), 'https://a.ru', true],
    [validateUrl({ protocol: 'https:' }), 'http://a.ru', https],
    [validateUrl({ protocol: 'https:' }), 'word', https],
    [validateUrl({ protocol: 'https:' }), 'https://', 'Введите корректный URL'],
  ])('%o of %j', (rule, value, answer) => expect(rule(value)).toBe(answer))
})

/** By test: what passes, what doesn't. */
const cases: [test: (value: string) => boolean, accepted: string[], refused: string[]][] = [
  [validators.isByte, ['0', '255'], ['256', '-1', '1.5', '']],
  [validators.isPort, ['65535'], ['65536', '80 ']],
  [validators.isIpv4, ['10.0.0.5'], ['10.0.0', '10.0.0.256', '10.0.0.05', '10.0.0.5.']],
  [validators.isIpv4OrNetwork, ['10.0.0.5', '10.0.0.0/8'], ['10.0.0.0/33', '10.0.0.0/', '10.0.0.0/8/8']],
  [validators.isIpv6Address, ['::1', '2001:DB8::5', '::ffff:10.0.0.1'], ['10.0.0.1', '1::2::3', ':1', 'fe80::1%eth0']],
  [validators.isPrivateIpv4, ['10.1.2.3', '172.31.0.1', '192.168.0.1', '127.0.0.1'], ['172.32.0.1', '8.8.8.8', '::1']],
  [
    validators.isEmail,
    ['a.b+c@example.ru', 'info@пример.рф'],
    ['a@b', 'a@@b.ru', 'a b@c.ru', 'a..b@c.ru', 'имя@пример.рф', 'a@b.ru,c@d.ru'],
  ],
  [
    validators.isDomainName,
    [
      'example.ru',
      'a-b.co',
      'xn--e1afmkfd.xn--p1ai',
      'NS.XN--E1AFMKFD.XN--P1AI',
      'пример.онлайн',
      `${'a'.repeat(63)}.ru`,
      'x.com',
    ],
    [
      ...['word', '', 'a..ru', '-a.ru', 'a-.ru', 'ab--c.ru', 'a_b.ru', '*.example.ru', '10.0.0.1', 'a!b.ru', 'a b.ru'],
      ...[`${'a'.repeat(64)}.ru`, `${'ж'.repeat(63)}.рф`, `${'a.'.repeat(127)}ru`, 'example.ru.'],
    ],
  ],
  [validators.isDomainNameWithWildcard, ['_dmarc.example.ru', 's1._domainkey.example.ru'], ['*.example.ru', '_.r!']],
  [
    (name) => validators.isValidSubzoneName(name, 'example.ru'),
    ['www', '*', '*.shop', '_acme-challenge'],
    ['', 'www.', 'a*', 'shop.*'],
  ],
  [validators.isValidWildcard, ['example.ru', '*.example.ru'], ['*.ru', '*.a.example.ru', '*']],
  [(name) => validators.isValidWildcard(name, 4), ['*.a.example.ru'], ['*.a.b.example.ru']],
  [
    (name) => validators.isSubdomainOf(name, 'example.ru'),
    ['www.example.ru'],
    ['example.ru', 'myexample.ru', '!.example.ru'],
  ],
  [
    validators.isDomainOrIp,
    ['example.ru', 'пример.онлайн', 'xn--e1afmkfd.xn--80asehdb', 'a_b.example.photography', '10.0.0.1', '::1'],
    ['word', '10.0.0.256', 'http://example.ru', 'example.r'],
  ],
  [validators.isInn, ['1234567894', '123456789047'], ['1234567895', '12345', '123456789a', '']],
  [validators.isKpp, ['773601001', '7736AB001'], ['77360100', '77360100a']],
  [validators.isBik, ['044525411'], ['04452541', '04452541a']],
  [validators.isAccountNumber, ['408 17 810 0 9991 0004312', '40817810099910004312'], ['4081781009991000431']],
]

describe.each(cases)('%o', (test, accepted, refused) => {
  it.each(accepted)('accepts %j', (value) => expect(test(value)).toBe(true))
  it.each(refused)('refuses %j', (value) => expect(test(value)).toBe(false))
})

it.each([
  ['203.0.113.9', true],
  ['203.0.113.0/24', true],
  ['203.0.113.9/24', 'Так откроется вся сеть 203.0.113.0/24. Укажите её, если она и нужна, или адрес без «/»'],
  ['203.0.113.9/32', true],
  ['203.0.113.9/0', 'Так доступ получат все. Укажите адрес без «/0»'],
  ['0.0.0.0/0', true],
])('allowing %s: %s', (entry, verdict) => expect(validators.validateAllowedNetwork(entry)).toBe(verdict))

it.each([
  ['10.0.1.200', 24, true],
  ['10.0.2.1', 24, false],
  ['10.0.1.0', 32, true],
  ['10.0.1.1', 32, false],
  ['200.1.1.1', 0, true],
])('%s lies in 10.0.1.0/%s: %s', (ip, prefix, inside) =>
  expect(validators.isIpInSubnet(ip, '10.0.1.0', prefix)).toBe(inside),
)
