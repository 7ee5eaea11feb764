/*
 * Checks the rules of registration that need no backend: the faults of a typed name, obstacles to
 * registering it, suggested zones, prices over several years and the rows of the summary. The
 * cases share one small list of zones, whose order and prices the expected results depend on.
 * Texts are compared in Russian, mostly by a fragment, so that the rest of a message may be
 * reworded.
 */
import { describe, expect, test } from 'vitest'
import type { FieldSpecification, RegistrarPerson, Zone } from '@/service-definitions/domainRegistrar.v1'
import { LegalField, NormalizedPersonField } from '@/service-definitions/registrantFields'
import { toDomainKey, toShownName } from '../domainRules'
import { findGiftObstacle, findNameObstacle } from './name/availability'
import { findGiftFault, findNameFault } from './name/nameRules'
import { findZone, suggestZones, zoneLists } from './name/suggestions'
import { splitFqdn, totalPrice, type RegisterDomain } from './registerDomain'
import { buildConfirmationFields, registrantGroups } from './summary/registrantRows'

/**
 * The price table below takes `zones[5]`, which is com, so a zone inserted before it would change
 * those cases. Only com and рф are marked `is_idn`. Each zone costs 100 and then 10 a year, or 200
 * and then 20 for a name beyond Latin.
 */
const zones = ['online', 'company', 'co', 'pro', 'net', 'com', 'рф', 'ru'].map((name): Zone => ({
  name: toDomainKey(name),
  is_idn: ['com', 'рф'].includes(name),
  zone_price: [{ currency: 'RUR', price: 100, renew: 10, price_idn: 200, renew_idn: 20 }],
}))

test.each([
  ['shop.ru', undefined],
  ['пример.рф', undefined],
  ['my shop.ru', 'может содержать только'],
  ['a.ru', 'Некорректный домен'],
  ['shop-.ru', 'Некорректный домен'],
  ['shop', 'Укажите имя вместе с зоной, например example.ru'],
  ['ab--c.ru', 'Некорректный домен'],
  ['ab--c.com', undefined],
  ['a1.shop.ru', 'Зона недоступна'],
  ['ab.pro', 'Некорректная длина'],
  [`${'я'.repeat(60)}.рф`, 'Некорректная длина'],
  ['примеp.рф', 'только символы кириллицы'],
  ['пример.ru', 'только символы латиницы'],
  ['m\u043Ebile.com', 'смешаны кириллица и латиница'],
])('the name %s', (fqdn, fault) => {
  // A zone that isn't in the list is passed as null, as in `RegisterDomain`.
  const found = findNameFault(fqdn, findZone(zones, splitFqdn(fqdn).zone) ?? null)
  // For a valid name `fault` is undefined, and `&&` passes that on as the expected value instead
  // of building a matcher.
  expect(found).toEqual(fault && expect.stringContaining(fault))
})

test('a gift stays in its zone, and is judged by rules of its own', () => {
  expect(findGiftFault('shop.store')).toBeUndefined()
  expect(findGiftFault('shop.com')).toContain('в зоне .STORE')
  expect(findGiftObstacle({ is_registered: true })).toBe('Домен уже занят. Выберите другой домен в зоне .STORE')
})

test('a name on another account may be registered in the national zones only', () => {
  expect(findNameObstacle({ in_system: true }, 'xn--p1ai')).toBeUndefined()
  expect(findNameObstacle({ in_system: true }, 'com')).toBe('такой домен уже есть в системе')
})

// A Latin name without a digit is offered every zone but рф, while `пример` gets just the two
// `is_idn` zones. A zone already typed comes first, as co does for `shop.co`, and an unknown one
// such as zz brings no suggestions. The limit cuts the list from its end.
test.each([
  ['shop', 50, 'ru com net online company co pro'],
  ['shop1', 2, 'ru рф'],
  ['пример', 50, 'рф com'],
  ['shop.co', 3, 'co net company com'],
  ['shop.zz', 50, ''],
])('suggestions for %s', (text, limit, expected) => {
  const found = suggestZones(text, zones, { ...zoneLists(zones, true), limit })
  expect(found.map(({ name }) => toShownName(name)).join(' ')).toBe(expected)
})

// Three years of `shop.com` are 100 + 2 × 10 = 120, and of `пример.com` 200 + 2 × 20 = 240. With a
// renewal price alone the first year is free: 0 for one year, 20 for three. Undefined means that
// no price can be named, which must stay distinct from 0: no renewal price for three years, no
// price in roubles, or no `price_idn` for a Cyrillic name.
test.each([
  ['shop.com', 3, zones[5], 120],
  ['пример.com', 3, zones[5], 240],
  ['shop.new', 1, { zone_price: [{ currency: 'RUR', renew: 10 }] }, 0],
  ['shop.new', 3, { zone_price: [{ currency: 'RUR', renew: 10 }] }, 20],
  ['shop.new', 3, { zone_price: [{ currency: 'RUR', price: 100 }] }, undefined],
  ['shop.new', 1, { zone_price: [{ currency: 'USD', price: 1 }] }, undefined],
  ['пример.new', 1, { is_idn: true, zone_price: [{ currency: 'RUR', price: 100, renew: 10 }] }, undefined],
])('%s for %s years', (fqdn, period, zone, price) => {
  expect(totalPrice({ fqdn, zone, period } as RegisterDomain)).toBe(price)
})

describe('the registrant of the summary', () => {
  const person = (type: RegistrarPerson['type'], values: Record<string, string>): RegistrarPerson => ({
    id: '1',
    type,
    field: Object.entries(values).map(([name, value]) => ({ name, value })),
  })

  test('is confirmed by the weighted fields, with one country', () => {
    const { BIRTHDAY, COUNTRY, INTERNATIONAL_COUNTRY, ID_TYPE, CITY, FLAT } = NormalizedPersonField
    const specifications: FieldSpecification[] = [
      { name: COUNTRY, label: 'Страна', field_type: 'COUNTRY', confirmation_weight: 2 },
      { name: INTERNATIONAL_COUNTRY, field_type: 'COUNTRY', confirmation_weight: 3 },
      { name: BIRTHDAY, label: 'Дата рождения', field_type: 'DATE', confirmation_weight: 1 },
      { name: ID_TYPE },
      { name: FLAT, confirmation_weight: 4 },
    ]
    // ID_TYPE has a value but no weight, so it gets no row for a person. The empty FLAT added
    // below is no gap in the address, whereas a CITY with a value that the specifications don't
    // list empties the whole result.
    const values = {
      [COUNTRY]: 'RU',
      [INTERNATIONAL_COUNTRY]: 'RU',
      [BIRTHDAY]: '1990-02-01',
      [ID_TYPE]: 'RF_PASSPORT',
    }
    // The rows follow the weights, 1 before 2, and not the order of the values. The second
    // country, with weight 3, is dropped.
    expect(buildConfirmationFields(person('PERSON', { ...values, [FLAT]: '' }), specifications)).toEqual([
      ['Дата рождения', '01.02.1990'],
      ['Страна', 'Россия'],
    ])
    // A list without the whole address gives way to the panel's own.
    expect(buildConfirmationFields(person('PERSON', { ...values, [CITY]: 'Тверь' }), specifications)).toEqual([])
  })

  test('is shown with whoever signs for the organisation', () => {
    // Only the first group is looked at, and only the filled name gives a row in it.
    const [names] = registrantGroups(person('LEGAL', { [LegalField.LOCAL_NAME]: 'Лосев Иван' }), false)
    expect(names!.rows).toEqual([['ФИО', 'Лосев Иван']])
  })

  // Both addresses consist of a city alone here, so the city decides whether they count as the
  // same.
  test('has a postal address only where it differs from the legal one', () => {
    const titles = (city: string) =>
      registrantGroups(
        person('LEGAL', { [LegalField.RUSSIAN_LEGAL_CITY]: 'Тверь', [LegalField.LOCAL_CITY]: city }),
        false,
      ).map(({ title }) => title)
    expect(titles('Тверь')).toEqual(['Юридический адрес'])
    expect(titles('Омск')).toEqual(['Юридический адрес', 'Почтовый адрес'])
  })
})
