import { expect, test } from 'vitest'
import { SslStatus, type SslType } from '@/service-definitions/domains.legacy'
import { toDomain } from '../domainModel'
import { findSelectionFault, LeInstallType, needsWarning } from './free/rules'
import { fromRegistrant, newBuyer, toOrderRequest, validateCity, validateName } from './paid/buyer'
import { coveredNames, SslProductType } from './paid/products'

test.each([
  [SslStatus.None, false, false],
  [SslStatus.LeWait, false, true],
  [SslStatus.WleWait, true, false],
  [SslStatus.LeSet, true, true],
  [SslStatus.WleSet, true, true],
  [SslStatus.Set, true, true],
  [SslStatus.SelfSignedSet, true, true],
])('over "%s" a standard order asks first: %s, a wildcard order: %s', (ssl_status, standard, wildcard) => {
  const domain = toDomain({ fqdn: 'a.ru', ssl_status })
  expect(needsWarning(LeInstallType.Common, domain)).toBe(standard)
  expect(needsWarning(LeInstallType.Wildcard, domain)).toBe(wildcard)
})

test("a subdomain's bought certificate is asked about too", () => {
  const domain = toDomain({ fqdn: 'a.ru', subdomains: [{ id: 1, fqdn: 'shop', ssl_status: SslStatus.Set }] })
  expect(needsWarning(LeInstallType.Wildcard, domain)).toBe(true)
})

test('39 subdomains may be chosen, 40 may not; for a wildcard it does not matter', () => {
  const names = Array.from({ length: 40 }, (_, index) => `n${index}.a.ru`)
  expect(findSelectionFault(LeInstallType.Common, names.slice(1))).toBeUndefined()
  expect(findSelectionFault(LeInstallType.Common, names)).toContain('39')
  expect(findSelectionFault(LeInstallType.Wildcard, [...names, '_dmarc.a.ru'])).toBeUndefined()
})

test.each(['+7 (921) 555-01-10', '8(921) 555-01-10', '+7-921-555-01-10'])('the phone "%s" in a paid order', (phone) =>
  expect(toOrderRequest({ ...newBuyer('a.ru'), phone }, 'Alpha').person.phone).toBe('+7.9215550110'),
)

test.each([
  ['dontUse', { ip: '' }],
  ['new', { ip: '', buy_ip: true }],
  ['198.51.100.7', { ip: '198.51.100.7' }],
])('the address "%s" in a paid order', (ip, sent) => {
  const { person, order } = toOrderRequest({ ...newBuyer('a.ru'), ip, phone: ' +7 000 111 22 33' }, 'Alpha')
  expect(order).toEqual({ fqdn: 'a.ru', type: 'physical', subtype: 'Alpha', ...sent })
  expect(person).toMatchObject({ ip, ssl: 'Alpha', phone: '+7.0001112233', email: 'admin@a.ru' })
})

test('a bought wildcard certificate names what it covers: one level', () => {
  const subdomains = ['*', 'www', 'shop', 'a.shop'].map((fqdn, id) => ({ id, fqdn }))
  const covered = coveredNames(
    { id: SslProductType.AlphaSSLWildcard } as SslType,
    'a.ru',
    toDomain({ fqdn: 'a.ru', subdomains }),
  )
  expect(covered).toEqual(['a.ru', 'www.a.ru', 'shop.a.ru'])
})

test('the registrant fills the form', () => {
  const international_post_address = { street: 'ul. Mira', house: '5', flat: '12', additional_info: '' }
  expect(
    fromRegistrant({ international_last_name: 'Abenov', last_name: 'Әбенов', international_post_address }),
  ).toMatchObject({
    last_name: 'Abenov',
    address: 'ul. Mira, 5, 12',
  })
  expect(fromRegistrant({ full_name: 'Климова Вера Андреевна' })).toMatchObject({
    first_name: 'Vera',
    last_name: 'Klimova',
    country: 'RU',
  })
  expect(fromRegistrant({ person_type: 'LEGAL_ENTITY', international_company_name: 'OOO "Acme"' })).toMatchObject({
    type: 'org',
    org_name: 'OOO Acme',
  })
})

test.each([
  [validateName, ' Vera ', true],
  [validateName, 'Anna Maria', 'Должно быть указано только одно слово, без пробелов'],
  [validateName, '', 'Допускаются только английские буквы; Должно быть указано только одно слово, без пробелов'],
  [validateCity, 'a'.repeat(31), true],
  [validateCity, 'a'.repeat(32), 'Должно быть указано не более 31 символа'],
  [validateCity, 'Тверь', 'Допускаются только английские буквы, цифры и символы . - ,'],
])('field rule %#', (rule, value, verdict) => expect(rule(value)).toBe(verdict))
