/*
 * Checks the rules by which a registrant's data is masked, hidden, named and turned into requests.
 * The functions run on small literal records, with no storage or network: of the outdated fields
 * only the pure half is tried, where the result of addOutdated is handed straight to
 * withoutOutdated. The payload tests mostly compare a part of the result, and compare the whole
 * where an extra key would be a mistake. The first test guards the field names themselves, on
 * which the others rely.
 */
import { maskitoTransform } from '@maskito/core'
import { expect, test } from 'vitest'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import type { RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import * as fieldSets from '@/service-definitions/registrantFields'
import { patternMask } from '@/uikit/fields/mask'
import { addOutdated, withoutOutdated } from './outdatedFields'
import { getPassportMaskForPerson } from './passportMasks'
import {
  buildChangeOrderPayload,
  buildPersonContactsUpdatePayload,
  buildPersonValidationPayload,
  buildReceiveOrderPersonPayload,
} from './payloads'
import { getRegistrarPersonName } from './personForm'

const { PersonField, LegalField, NormalizedPersonField } = fieldSets
const control = (person: DomainPerson) => ({ fqdn: 'a.ru', person })

// A form keeps the fields of a person and of an organisation in one flat record, so a shared name
// would let one overwrite the other.
test('no two fields share a name', () => {
  const names = Object.values(fieldSets).flatMap((set) => Object.values(set))
  // A Set drops repeats, so its size falls below the length as soon as two names agree.
  expect(new Set(names).size).toBe(names.length)
})

// Each row holds the country, the typed text and the shown text. Besides the plain cases, the rows
// fix that text which doesn't fit a mask is neither cut nor lost: eleven digits for RU keep the
// last one, and a Czech document may have letters and a dash.
test.each([
  ['RU', '4012345678', '4012 345678'],
  ['RU', '40123456789', '4012 3456789'],
  ['RU', 'N12345678', 'N12345678'],
  ['UA', 'АБ123456', 'АБ 123456'],
  ['UA', '1234567890', '1234567890'],
  ['MD', 'A12345678', 'A 12345678'],
  ['MD', 'AB12345678', 'AB 12345678'],
  ['CZ', 'AB-1234567 890123', 'AB-1234567 890123'],
])('a document of %s typed as %s', (country, typed, shown) => {
  const { mask } = getPassportMaskForPerson({ type: 'PERSON', fields: { [PersonField.COUNTRY]: country } })
  expect(maskitoTransform(typed, patternMask(mask))).toBe(shown)
})

test('an old passport is left out until another device corrects a part of it', () => {
  const { RUSSIAN_ID_NUMBER: number, RUSSIAN_ID_ISSUED_BY: issuer } = PersonField
  // Only the number varies; the issuer stays the same, so that its return below can come only from
  // belonging to the group.
  const holder = (value: string): RegistrarPerson => ({
    id: '1',
    type: 'PERSON',
    field: [
      { name: number, value },
      { name: issuer, value: 'ОВД' },
    ],
  })
  // Both names form one group with one mark, taken from the old number and the issuer together.
  const outdated = addOutdated({}, holder('4012 345678'), [], [[number, issuer]])
  const countOf = (value: string) => withoutOutdated(holder(value), outdated).field?.length
  // With the old number the mark still fits and both fields are hidden. With the new one it
  // doesn't, and both come back, the unchanged issuer included. Marks are short, so another sample
  // number could by chance share the old one's.
  expect([countOf('4012 345678'), countOf('4520 999888')]).toEqual([0, 2])
})

test('a transfer names one administrator, from the fields of his own type', () => {
  // Both types are filled in at once, so a value read from the wrong set would show up as the
  // wrong name.
  const fields = {
    [PersonField.LOCAL_NAME]: 'Вера',
    [LegalField.LOCAL_NAME]: 'Олег',
    [LegalField.LOCAL_ORG]: 'Ромашка',
  }
  const build = (type: 'PERSON' | 'LEGAL', isStructured: boolean) =>
    buildReceiveOrderPersonPayload(3, true, { type, fields, legalLocation: 'Невский', idInfo: '4012' }, isStructured)
  // The whole object is compared, so a second administrator beside legal would fail the test. The
  // taxpayer number isn't in the form and must arrive as ''.
  expect(build('LEGAL', true)).toEqual({
    order_id: 3,
    private_person: true,
    legal: { full_company: 'Ромашка', location: 'Невский', taxpayer_number: '' },
  })
  expect(build('LEGAL', false).international_legal).toMatchObject({ full_name: 'Олег', company: 'Ромашка' })
  expect(build('PERSON', true).person).toMatchObject({ full_name: 'Вера', credential_data: '4012' })
  expect(build('PERSON', false).international_person).toMatchObject({ full_name: 'Вера', zipcode: '' })
})

// The person has a whole name and a first name that differ, which shows the set each call has
// read. With one set missing, the other steps in.
test('a person is named by the field set that is asked for, else by the other', () => {
  const whole = { name: PersonField.LOCAL_NAME, value: 'Климова Вера' }
  const part = { name: NormalizedPersonField.FIRST_NAME, value: 'Вера' }
  expect(getRegistrarPersonName({ id: '1', type: 'PERSON', field: [whole, part] }, true)).toBe('Вера')
  expect(getRegistrarPersonName({ id: '1', type: 'PERSON', field: [whole, part] })).toBe('Климова Вера')
  expect(getRegistrarPersonName({ id: '1', type: 'PERSON', field: [whole] }, true)).toBe('Климова Вера')
  const number = { name: PersonField.RUSSIAN_TAXPAYER_NUMBER, value: '500100732259' }
  // The taxpayer number alone brings the prefix; the record's type is still PERSON.
  expect(getRegistrarPersonName({ id: '1', type: 'PERSON', field: [part, number] })).toBe('ИП Вера')
})

test('a sole trader is checked like an organisation and ordered like a person; no type means a person', () => {
  const trader = control({
    person_type: 'SOLE_TRADER',
    international_last_name: 'Klimova',
    identity_document: { series: '40' },
  })
  // The empty company_name proves the organisation's branch: a natural person's values have no
  // such key.
  expect(buildPersonValidationPayload(trader, 'a.ru').values).toMatchObject({ company_name: '', emails: [] })
  expect(buildChangeOrderPayload(trader, ['a.ru']).physical_person).toMatchObject({
    international_person_name: { last_name: 'Klimova', first_name: '' },
    identity_document: { document_type: 'RF_PASSPORT', series: '40', number: '' },
    contacts: { post_address: { city: '' } },
  })
  expect(buildPersonValidationPayload(control({ last_name: 'Климова' }), 'a.ru')).toMatchObject({
    personType: 'PHYSICAL_PERSON',
    values: { full_name: { last_name: 'Климова' } },
  })
})

test('only contact lists that were edited and differ are sent', () => {
  const phones = (number: string) => [{ country_code: 'RU', number }]
  const one = control({ id: 1, emails: ['a@a.ru'], phones: phones('1') })
  const other = control({ id: 2, emails: ['b@a.ru'], phones: phones('1') })
  const edited = control({ emails: ['a@a.ru'], phones: phones('2') })
  const onlyPhones = { phones: phones('2') }
  // A clone has equal contents but is another object, so this shows that lists are compared by
  // value.
  expect(buildPersonContactsUpdatePayload(structuredClone(one), [one]).personParameters).toEqual({})
  expect(buildPersonContactsUpdatePayload(edited, [one]).personParameters).toEqual(onlyPhones)
  // The emails of the two records differ, yet only phones were named as edited, so both records
  // get the phones and keep their own emails.
  expect(buildPersonContactsUpdatePayload(edited, [one, other], ['phones'])).toEqual({
    personIds: [1, 2],
    personParameters: onlyPhones,
  })
})
