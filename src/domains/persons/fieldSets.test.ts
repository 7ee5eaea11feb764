import { describe, expect, it, test } from 'vitest'
import type { RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import {
  LegalField as Org,
  NormalizedOrgField as OrgParts,
  NormalizedPersonField as Parts,
  PersonField as Whole,
} from '@/service-definitions/registrantFields'
import { formatAddress, formatStreetLine, readAddress, readStreetLine } from './fields/address'
import { setPersonField } from './fields/personFields'
import { outdatedBy, splitLatinName, toPersonForm, wholeValues } from './fieldSets'
import { DEFAULT_NORMALIZED_PERSON_FORM } from './personForm'

const saved = (values: Record<string, string>): RegistrarPerson => ({
  id: '1',
  type: 'PERSON',
  field: Object.entries(values).map(([name, value]) => ({ name, value })),
})

/** As the store hands him out once these fields have been saved last. */
function lastSaved(person: RegistrarPerson, set: Record<string, string>) {
  const outdated = outdatedBy(Object.values(set), person).flat()
  return { ...person, field: person.field?.filter(({ name }) => !outdated.includes(name)) }
}

describe('a saved person', () => {
  const whole = {
    [Whole.LOCAL_NAME]: 'Әбенов Қайрат',
    [Whole.COUNTRY]: 'KZ',
    [Whole.LOCAL_CITY]: 'Көкшетау',
    [Whole.LOCAL_ADDRESS]: 'пр. Абая, д. 1, кв. 5',
    [Whole.RUSSIAN_ID_NUMBER]: '4012 345678',
  }

  it('opens in the field set that he was never asked for', () => {
    expect(toPersonForm(saved(whole), DEFAULT_NORMALIZED_PERSON_FORM).fields).toMatchObject({
      [Parts.LAST_NAME]: 'Әбенов',
      [Parts.INTERNATIONAL_LAST_NAME]: 'Abenov',
      [Parts.INTERNATIONAL_COUNTRY]: 'KZ',
      [Parts.STREET]: 'пр. Абая',
      [Parts.HOUSE]: '1',
      [Parts.FLAT]: '5',
      [Parts.ID_SERIES]: '4012',
      [Parts.ID_NUMBER]: '345678',
    })
    expect(toPersonForm(saved(whole)).fields).toMatchObject({ [Whole.INTERNATIONAL_CITY]: 'Kokshetau' })
    const parts = toPersonForm(saved(whole), DEFAULT_NORMALIZED_PERSON_FORM).fields
    expect(wholeValues(saved(parts), true)).toMatchObject(whole)
    const moved = saved({ ...whole, [Whole.COUNTRY]: 'RU', [Parts.INTERNATIONAL_COUNTRY]: 'KZ' })
    expect(toPersonForm(moved, DEFAULT_NORMALIZED_PERSON_FORM).fields[Parts.INTERNATIONAL_COUNTRY]).toBe('RU')
  })

  it('keeps the name in Latin letters that the customer has put right, in both sets', () => {
    const corrected = { ...whole, [Whole.INTERNATIONAL_NAME]: 'Abenov Qairat', [Whole.RUSSIAN_ID_NUMBER]: 'N12345678' }
    const inParts = toPersonForm(saved(corrected), DEFAULT_NORMALIZED_PERSON_FORM)
    expect(inParts.fields).toMatchObject({
      [Parts.INTERNATIONAL_LAST_NAME]: 'Abenov',
      [Parts.INTERNATIONAL_FIRST_NAME]: 'Qairat',
      [Parts.ID_TYPE]: 'FID_DOC',
    })
    setPersonField(inParts, Parts.MIDDLE_NAME, 'Серікұлы')
    const renamed = lastSaved(saved({ ...corrected, ...inParts.fields }), Parts)
    expect(toPersonForm(renamed).fields[Whole.INTERNATIONAL_NAME]).toBe('Abenov Qairat Serikuly')
    const form = toPersonForm(saved(corrected))
    setPersonField(form, Whole.LOCAL_NAME, 'Сәрсенов Қайрат')
    expect(form.fields[Whole.INTERNATIONAL_NAME]).toBe('Sarsenov Qairat')

    // The other set takes no such quotes.
    const organization = { [Org.LOCAL_ORG]: 'ООО «Ромашка»', [Org.INTERNATIONAL_ORG]: 'Daisy LLC' }
    const { fields } = toPersonForm({ ...saved(organization), type: 'LEGAL' }, DEFAULT_NORMALIZED_PERSON_FORM)
    const both = lastSaved({ ...saved({ ...fields, ...organization }), type: 'LEGAL' }, OrgParts)
    expect([fields[OrgParts.INTERNATIONAL_ORG], toPersonForm(both).fields[Org.INTERNATIONAL_ORG]]).toEqual([
      'Daisy LLC',
      'Daisy LLC',
    ])
  })

  it('is corrected in both sets by what was saved last', () => {
    const parts = toPersonForm(saved(whole), DEFAULT_NORMALIZED_PERSON_FORM).fields
    const abroad = { ...parts, [Parts.ID_TYPE]: 'FRGN_PASS', [Parts.ID_EXPIRY_DATE]: '2031-05-05' }
    const corrected = { ...abroad, ...whole, [Whole.RUSSIAN_ID_NUMBER]: '4512 999999' }
    const form = toPersonForm(lastSaved(saved(corrected), Whole), DEFAULT_NORMALIZED_PERSON_FORM)
    expect(form.fields).toMatchObject({ [Parts.ID_SERIES]: '4512', [Parts.ID_NUMBER]: '999999', [Parts.HOUSE]: '1' })
    expect(form.fields[Parts.ID_EXPIRY_DATE]).toBe('')

    const moved = { ...parts, ...whole, [Whole.LOCAL_ADDRESS]: 'ул. Мира, д. 3', [Whole.COUNTRY]: 'RU' }
    const house = toPersonForm(lastSaved(saved(moved), Whole), DEFAULT_NORMALIZED_PERSON_FORM)
    expect(house.fields).toMatchObject({
      [Parts.INTERNATIONAL_COUNTRY]: 'RU',
      [Parts.INTERNATIONAL_STREET]: 'ul. Mira',
      [Parts.INTERNATIONAL_FLAT]: '',
    })
  })

  it('keeps a passport corrected in parts when a zone then asks for the whole name alone', () => {
    const parts = toPersonForm(saved(whole), DEFAULT_NORMALIZED_PERSON_FORM).fields
    const inParts = lastSaved(saved({ ...whole, ...parts, [Parts.ID_NUMBER]: '999999' }), Parts)
    const renamed = [{ name: Whole.LOCAL_NAME, value: 'Әбенов Қайрат Серікұлы' }, ...(inParts.field ?? [])]
    const { LOCAL_NAME, LOCAL_ADDRESS } = Whole
    const { fields } = toPersonForm(lastSaved({ ...inParts, field: renamed }, { LOCAL_NAME, LOCAL_ADDRESS }))
    expect(fields).toMatchObject({ [LOCAL_NAME]: 'Әбенов Қайрат Серікұлы', [Whole.RUSSIAN_ID_NUMBER]: '4012 999999' })
    expect(fields[LOCAL_ADDRESS]).toBe(whole[LOCAL_ADDRESS])
  })

  it('is never made of two, when his name has changed in one of them', () => {
    const changed = { [Parts.LAST_NAME]: 'Орлова', [Parts.BIRTHDAY]: '1990-02-01', [Parts.ID_NUMBER]: '111222' }
    expect(wholeValues(saved({ ...whole, ...changed }))).not.toHaveProperty(Whole.RUSSIAN_BIRTHDAY)
    expect(toPersonForm(saved({ ...whole, ...changed }), DEFAULT_NORMALIZED_PERSON_FORM).fields[Parts.CITY]).toBe('')
  })
})

test.each([
  ['Yuliya Klimova', 'Klimova Yuliya'],
  ['Yuliya A Klimova', 'Klimova Yuliya'],
  ['Klimova Yuliya Andreevna', 'Klimova Yuliya Andreevna'],
  ['Yuliya Andreevna Klimova', 'Klimova Yuliya Andreevna'],
  ['Qlimova Yuliya', 'Qlimova Yuliya'],
  ['Qlimova Yuliya Kirovna', 'Qlimova Yuliya Kirovna'],
])('the Latin name "%s" by surname, given name and patronymic', (latin, parts) => {
  const names = Object.values(splitLatinName(latin, 'Климова Юлия Андреевна'))
  expect(names.join(' ').trim()).toBe(parts)
})

test('a text in Latin letters follows the other, and keeps what the customer has typed of it', () => {
  const person = toPersonForm(saved({}))
  const latin = () => person.fields[Whole.INTERNATIONAL_NAME]
  const other = toPersonForm({ type: 'PERSON' })
  setPersonField(other, Whole.INTERNATIONAL_NAME, 'Lee Jan')
  for (const name of ['Л', 'Ли', 'Ли Ян']) setPersonField(other, Whole.LOCAL_NAME, name)
  expect(other.fields[Whole.INTERNATIONAL_NAME]).toBe('Lee Jan')

  setPersonField(person, Whole.LOCAL_NAME, 'Щукина\u00A0Юлия')
  expect(latin()).toBe('Shchukina Iuliia')
  setPersonField(person, Whole.INTERNATIONAL_NAME, 'Shchukina Yuliia')
  for (const surname of ['Щу', 'Щ', '', 'К', 'Ким', 'Климова'])
    setPersonField(person, Whole.LOCAL_NAME, `${surname} Юлия`)
  expect(latin()).toBe('Klimova Yuliia')
  setPersonField(person, Whole.INTERNATIONAL_NAME, 'Julia Klimova')
  setPersonField(person, Whole.LOCAL_NAME, 'Климова Юля')
  expect(latin()).toBe('Julia Klimova')
  setPersonField(person, Whole.LOCAL_NAME, 'Ким Ян')
  expect(latin()).toBe('Kim Ian')
})

test.each([
  ['ул Мира, д 5', { STREET: 'ул Мира', HOUSE: '5' }, 'ул Мира, д. 5'],
  [
    'п Лесной, ул. Мира, дом 5/2 корп.2 кв 12',
    { FRAME: '2', FLAT: '12' },
    'п Лесной, ул. Мира, д. 5/2, корп. 2, кв. 12',
  ],
  ['пр. Абая, 1а', { HOUSE: '1а' }, 'пр. Абая, д. 1а'],
  ['ул Мира, д. 5, лит А, оф. 3', { ADDITIONAL_INFO: 'лит А, оф. 3' }, 'ул Мира, д. 5, лит А, оф. 3'],
  ['д 7', { STREET: '', HOUSE: '7' }, 'д. 7'],
])('the line "%s" in its parts', (line, parts, again) => {
  expect(readStreetLine(line)).toMatchObject(parts)
  expect(formatStreetLine(readStreetLine(line))).toBe(again)
})

test('what is typed behind the city changes the parts; another city has to be picked', () => {
  const address = { REGION: 'г Москва', CITY: 'г Москва', STREET: 'ул Мясницкая', HOUSE: '26', POSTAL_CODE: '101000' }
  const line = formatAddress(address)
  expect(readAddress(`${line}, кв. 12`, address)).toMatchObject({ ...address, FLAT: '12' })
  expect(readAddress(line.replace('26', '28'), address)).toMatchObject({ HOUSE: '28' })
  expect(readAddress('г Тверь, ул Мира, д 1', address)).toBeUndefined()
  expect(readAddress('г Тверь, ул Мира, д 1', {})).toBeUndefined()
})
