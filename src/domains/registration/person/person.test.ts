/*
 * Pins down by example how saved, typed and suggested registrant data are judged and converted.
 * The first suite covers persons and companies: who may pass without being looked at, which edits
 * still mean the same registrant, what is shown and sent, and which documents and names are
 * accepted. The second covers splitting a suggested address into parts or a street line. Most
 * cases are tables in which neighbouring rows differ by little, so a failing row points to the
 * rule that moved.
 */
import { describe, expect, it } from 'vitest'
import { DomainPersonType } from '@/service-definitions/domainPersons'
import type { FieldSpecification } from '@/service-definitions/domainRegistrar.v1'
import {
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import { belowCity, toAddress } from '../../persons/fields/address'
import { sourcesOf } from '../../persons/fields/personFields'
import { validateIdDocumentNumber, validateOrganizationName } from '../../persons/fields/rules'
import { toPersonForm } from '../../persons/fieldSets'
import { flatAddressOf } from './filling'
import { flatFieldGroups } from './flatFields'
import { isCorrected, isDoubtful, kindOfPerson, mayPassUnseen, typedPersonRequest } from '../../persons/registrant'

/**
 * Builds a record in the registrar's shape from values by field name. The type is a person's, so
 * company cases have to override it.
 */
const saved = (values: Record<string, string>) => ({
  id: '1',
  type: 'PERSON' as const,
  field: Object.entries(values).map(([name, value]) => ({ name, value })),
})

describe('the registrant', () => {
  // The record stays the same, a flat name and nothing else; the zone and the field set alone
  // vary. The last row shows that com lets it pass in the flat set but not in the normalised one.
  it.each([
    ['com', false, true],
    ['xn--p1ai', false, true],
    ['ru', false, false],
    ['kz', false, false],
    ['xn--d1acj3b', false, false],
    ['com', true, false],
  ])('without a passport, in %s (normalized: %s), passes unseen: %s', (zone, isNormalized, passes) =>
    expect(mayPassUnseen(saved({ [PersonField.LOCAL_NAME]: 'Орлов Олег' }), zone, isNormalized)).toBe(passes),
  )

  // The record holds a birthday in each field set, and the normalised one is always the 14th.
  // Equal dates raise no doubt; a day's difference does, but not where the city alone is asked
  // for.
  it.each([
    ['1988-03-14', NormalizedPersonField.BIRTHDAY, false],
    ['1988-03-15', NormalizedPersonField.BIRTHDAY, true],
    ['1988-03-15', NormalizedPersonField.CITY, false],
  ])('with the birthday %s saved on another device, he is looked at where %s is asked for: %s', (day, name, isSeen) => {
    const person = saved({ [PersonField.RUSSIAN_BIRTHDAY]: day, [NormalizedPersonField.BIRTHDAY]: '1988-03-14' })
    expect(isDoubtful(person, [{ name } as FieldSpecification], true)).toBe(isSeen)
  })

  // The zone and set are those in which a flat name passes above, so the refusal here comes from
  // the name being saved under the normalised field.
  it('who was saved in parts has nothing to send where the whole is asked for', () =>
    expect(mayPassUnseen(saved({ [NormalizedPersonField.LAST_NAME]: 'Орлов' }), 'com', false)).toBe(false))

  it('shows and sends a taxpayer number only for a sole trader; unweighted fields are sent unseen', () => {
    // The number is grouped with non-breaking spaces, which the request must drop to send the bare
    // twelve digits checked at the end.
    const trader = saved({ [PersonField.RUSSIAN_TAXPAYER_NUMBER]: '5001\u00A00073\u00A02259' })
    const person = { id: '1', ...toPersonForm(trader) }
    // The country has no weight, so it never counts as shown, yet it counts as sent.
    const asked = [{ name: PersonField.RUSSIAN_TAXPAYER_NUMBER, weight: 1 }, { name: PersonField.COUNTRY }]
    // Each pair is the number of fields shown, then sent. A sole trader sees the taxpayer number
    // and sends it with the country, giving 1 and 2; a private person sees nothing and sends the
    // country, giving 0 and 1.
    const countsIn = (kind: DomainPersonType) => [
      flatFieldGroups(asked, person, kind, []).flatMap(({ fields }) => fields).length,
      typedPersonRequest(person, asked, kind).field.length,
    ]
    expect(countsIn(kindOfPerson(trader))).toEqual([1, 2])
    expect(countsIn(DomainPersonType.PhysicalPerson)).toEqual([0, 1])
    expect(typedPersonRequest(person, asked, DomainPersonType.SoleTrader).field[0]!.value).toBe('500100732259')
  })

  // Rows that spread this record change one or two values of it; the others leave the passport
  // out, so name and birthday must decide.
  const vera = {
    [PersonField.LOCAL_NAME]: 'Климова Вера Андреевна',
    [PersonField.RUSSIAN_BIRTHDAY]: '1988-03-14',
    [PersonField.RUSSIAN_ID_NUMBER]: '4012 345678',
  }
  // One changed trait can be a correction: a new passport, a new surname, a birthday a day off. A
  // new passport together with a distant birthday means someone else, and so does another full
  // name even with the same passport and birthday. The fifth row swaps the passport's last two
  // digits, 78 to 87, and moves the birthday by a day, which still reads as slips of typing.
  it.each([
    [{ [PersonField.LOCAL_NAME]: 'Климова-Рябова Вера', [PersonField.RUSSIAN_BIRTHDAY]: '1988-03-14' }, true],
    [{ [PersonField.LOCAL_NAME]: 'Климова Вера Андреевна', [PersonField.RUSSIAN_BIRTHDAY]: '1988-03-15' }, true],
    [{ ...vera, [PersonField.RUSSIAN_ID_NUMBER]: '4512 999999' }, true],
    [{ ...vera, [PersonField.RUSSIAN_ID_NUMBER]: '4512 999999', [PersonField.RUSSIAN_BIRTHDAY]: '2010-05-06' }, false],
    [{ ...vera, [PersonField.RUSSIAN_ID_NUMBER]: '4012 345687', [PersonField.RUSSIAN_BIRTHDAY]: '1988-03-15' }, true],
    [{ [PersonField.LOCAL_NAME]: 'Рябов Олег Юрьевич', [PersonField.RUSSIAN_BIRTHDAY]: '1985-08-07' }, false],
    [{ ...vera, [PersonField.LOCAL_NAME]: 'Рябов Олег Юрьевич' }, false],
    [{ [PersonField.LOCAL_NAME]: 'Клинова Вера Андреевна' }, true],
    [{ [PersonField.LOCAL_NAME]: 'Қлимова Вера Әндреевна' }, true],
    [{ [PersonField.LOCAL_NAME]: 'Рябова Вера Андреевна' }, true],
    [{ [PersonField.LOCAL_NAME]: 'Климова Анна Андреевна' }, false],
    [{ [NormalizedPersonField.LAST_NAME]: 'Рябов', [NormalizedPersonField.BIRTHDAY]: '1985-08-07' }, false],
    [
      {
        [NormalizedPersonField.LAST_NAME]: 'Рябова',
        [NormalizedPersonField.FIRST_NAME]: 'Вера',
        [NormalizedPersonField.BIRTHDAY]: '1988-03-14',
      },
      true,
    ],
  ])('is still the saved person with %j: %s', (typed, isHe) => {
    // The field set is told by the typed keys. The saved record is always flat, so the normalised
    // rows also test comparison across the two sets.
    const isNormalized = NormalizedPersonField.LAST_NAME in typed
    expect(isCorrected(saved(vera), saved(typed), isNormalized)).toBe(isHe)
  })

  // The saved number ends in 64. The same number outweighs a wholly different name, and a
  // different number outweighs the same name, but 46 for 64 passes as a typing slip. Without a
  // number the name decides: one wrong letter or an addition is forgiven, another word is not.
  it.each([
    ['ООО "Ромашка и Ко"', '', true],
    ['ООО "Ромошка"', '', true],
    ['ООО "Василёк"', '', false],
    ['ООО "Василёк"', '7801234564', true],
    ['ООО "Ромашка Плюс"', '7701234560', false],
    ['ООО «Ромашка»', '7701234560', false],
    ['ООО «Ромашка»', '7801234546', true],
  ])('is still the saved company as %s with the number %j: %s', (name, number, isIt) => {
    // The type must follow the spread, or the person's type from `saved` would remain.
    const company = (org: string, taxpayerNumber: string) => ({
      ...saved({ [LegalField.LOCAL_ORG]: org, [LegalField.RUSSIAN_TAXPAYER_NUMBER]: taxpayerNumber }),
      type: 'LEGAL' as const,
    })
    expect(isCorrected(company('ООО "Ромашка"', '7801234564'), company(name, number), false)).toBe(isIt)
  })

  // A refusal may name a field that the form does not show, and must then land on the input its
  // value came from. `VOICE`, for one, is hidden in the flat form and repeats `SECURITY_VOICE`.
  it.each([
    [NormalizedPersonField.ID_SERIES, [NormalizedPersonField.ID_NUMBER]],
    [NormalizedOrgField.INTERNATIONAL_CITY, [NormalizedOrgField.CITY, NormalizedOrgField.LEGAL_CITY]],
    [PersonField.VOICE, [PersonField.SECURITY_VOICE]],
  ])('a refusal of %s finds an input', (name, sources) => expect(sourcesOf(name)).toEqual(sources))

  it('judges documents and company names', () => {
    // Seven digits after the letters are accepted, while five give a message that quotes the
    // expected pattern instead of true.
    expect(validateIdDocumentNumber('MLTR_ID', 'АБ 1234567')).toBe(true)
    expect(validateIdDocumentNumber('MLTR_ID', 'АБ 12345')).toContain('AA 123456 ')
    const names = ['ООО "Ромашка"', 'ООО «Ромашка»', 'Ромашка', 'ООО Ромашка_1']
    // The lengths count the complaints for each name: none with straight quotes, two with angle
    // quotes, one for the bare word, two for the unquoted name with an underscore.
    expect(names.map((name) => validateOrganizationName(name).length)).toEqual([0, 2, 1, 2])
  })
})

describe('a suggested address', () => {
  // `toMatchObject` compares just the listed parts, so the empty strings matter: they prove that a
  // block is not put in a second place too. A settlement becomes the city where there is none, and
  // otherwise goes before the street.
  it.each([
    [
      { block_type_full: 'корпус', block: '2' },
      { FRAME: '2', BUILDING: '', ADDITIONAL_INFO: '' },
    ],
    [
      { block_type_full: 'строение', block: '2' },
      { FRAME: '', BUILDING: '2' },
    ],
    [
      { block_type_full: 'литера', block_type: 'лит', block: 'А' },
      { FRAME: '', ADDITIONAL_INFO: 'лит А' },
    ],
    [
      { city: null, settlement_with_type: 'д Горки' },
      { CITY: 'д Горки', STREET: '' },
    ],
    [
      { city: 'Москва', settlement_with_type: 'п Коммунарка', street_with_type: 'ул Мира' },
      { CITY: 'Москва', STREET: 'п Коммунарка, ул Мира' },
    ],
  ])('in parts: %j', (data, parts) => expect(toAddress({ data })).toMatchObject(parts))

  // The full line stays the same and the data decide where it is cut. With a city known, the
  // settlement stays in the rest; without one, it is itself the city and is cut off. The capitals
  // in the first row show that case is ignored, and a city alone gives an empty line.
  it.each([
    [{ street_with_type: 'УЛ МИРА' }, 'ул Мира, д 1'],
    [{ settlement_with_type: 'п Лесной', city_with_type: 'г Тверь' }, 'п Лесной, ул Мира, д 1'],
    [
      { settlement_with_type: 'п Лесной', city_with_type: 'г Тверь', street_with_type: 'ул Мира' },
      'п Лесной, ул Мира, д 1',
    ],
    [{ settlement_with_type: 'п Лесной' }, 'ул Мира, д 1'],
    [{ city_with_type: 'г Тверь' }, ''],
  ])('below its city: %j', (data, line) =>
    expect(belowCity({ value: 'г Тверь, п Лесной, ул Мира, д 1', data })).toBe(line),
  )

  it('as the legal one leaves the postal one alone', () => {
    // Empty data suffice, because the keys come back regardless. Four are returned in all, so four
    // with the legal prefix leave no room for a postal one.
    const names = Object.keys(flatAddressOf(LegalField.RUSSIAN_LEGAL_ADDRESS, { data: {} }))
    expect(names.filter((name) => name.startsWith('russian_legal'))).toHaveLength(4)
  })
})
