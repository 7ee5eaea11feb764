import { describe, expect, it } from 'vitest'
import { LegalField, NormalizedOrgField, PersonField } from '@/service-definitions/registrantFields'
import { toPersonForm } from '../fieldSets'
import { describeField, latinAfter, setPersonField } from './personFields'

function verdict(name: string, value: string, others: Record<string, string> = {}) {
  const field = Object.entries(others).map(([name, value]) => ({ name, value }))
  const { rules } = describeField(toPersonForm({ type: 'PERSON', field }), name)
  return rules.map((rule) => rule(value as never)).find((result) => result !== true) ?? true
}

describe('the fields of a person', () => {
  it.each<[string, string, string | true, Record<string, string>?]>([
    [PersonField.LOCAL_NAME, ' Я ', 'Поле должно содержать не менее 2 символов'],
    [PersonField.LOCAL_NAME, 'я'.repeat(256), 'Поле должно содержать не более 255 символов'],
    [PersonField.LOCAL_NAME, "Лук'яненко И\u0306осип", true],
    [PersonField.LOCAL_NAME, 'Пётр 1', 'Допускаются только буквы и символы - .'],
    [PersonField.INTERNATIONAL_NAME, 'Пётр', 'Допускаются только символы латинского алфавита и - .'],
    [PersonField.INTERNATIONAL_ADDRESS, 'ul. Mira, 9/2', true],
    [LegalField.INTERNATIONAL_ORG, 'OOO "Ромашка"', 'Допускаются только символы латинского алфавита, цифры и - .'],
    [PersonField.SECURITY_EMAIL, 'vera@почта.рф', true],
    [PersonField.SECURITY_EMAIL, 'vera+domains@studio.photography', true],
    [PersonField.SECURITY_EMAIL, 'вера@mail.ru', 'Email некорректен'],
    [PersonField.SECURITY_VOICE, '+7 921 5550110', true],
    [PersonField.SECURITY_VOICE, '\u202A+7\u00A0(921) 555-01\u201110\u202C', true],
    [PersonField.SECURITY_VOICE, '8 (921) 555-01-10', true],
    [PersonField.SECURITY_VOICE, '9215550110', 'Некорректный номер телефона'],
    [PersonField.RUSSIAN_BIRTHDAY, '14.03.88', 'Неправильная дата'],
    [PersonField.POSTAL_CODE, '12345', 'Почтовый индекс должен состоять из 6 цифр'],
    [PersonField.POSTAL_CODE, 'SW1A 1AA', true, { [PersonField.COUNTRY]: 'GB' }],
    [PersonField.RUSSIAN_ID_NUMBER, '4012 34567', 'Неправильный формат паспорта', { [PersonField.COUNTRY]: 'BY' }],
    [PersonField.RUSSIAN_ID_NUMBER, '4012 345678', true, { [PersonField.COUNTRY]: 'BY' }],
    [PersonField.RUSSIAN_ID_NUMBER, 'N12345678', true, { [PersonField.COUNTRY]: 'RU' }],
    [PersonField.RUSSIAN_ID_NUMBER, '82 1234567', true, { [PersonField.RUSSIAN_ID_TYPE]: 'Вид на жительство' }],
    [LegalField.RUSSIAN_TAXPAYER_NUMBER, '7801234564', true],
    [LegalField.RUSSIAN_TAXPAYER_NUMBER, '7801234', 'ИНН должен содержать 10 цифр'],
    [LegalField.RUSSIAN_TAXPAYER_NUMBER, '7801234', true, { [LegalField.COUNTRY]: 'KZ' }],
  ])('%s: "%s"', (name, value, expected, others) => expect(verdict(name, value, others)).toBe(expected))

  it('writes what follows a field, within its own set', () => {
    const person = { type: 'LEGAL' as const, fields: {} }
    setPersonField(person, LegalField.LOCAL_CITY, ' Тверь ')
    setPersonField(person, LegalField.SECURITY_EMAIL, 'a@b.ru')
    setPersonField(person, NormalizedOrgField.CITY, 'Омск')
    setPersonField(person, NormalizedOrgField.LEGAL_CITY, 'Тула')
    expect(person.fields).toEqual({
      [LegalField.LOCAL_CITY]: ' Тверь ',
      [LegalField.INTERNATIONAL_CITY]: 'Tver',
      [LegalField.SECURITY_EMAIL]: 'a@b.ru',
      [LegalField.EMAIL]: 'a@b.ru',
      [NormalizedOrgField.CITY]: 'Омск',
      [NormalizedOrgField.INTERNATIONAL_CITY]: 'Omsk',
      [NormalizedOrgField.LEGAL_CITY]: 'Тула',
    })
  })
})

it.each([
  [
    'ул. Почтамтская, д. 9',
    'ul. Pochtamtskaya, d. 9',
    'ул. Почтамтская, д. 9, кв. 4',
    'ul. Pochtamtskaya, d. 9, kv. 4',
  ],
  ['ул. Почтамтская, д. 9', 'ul. Pochtamtskaya, d. 9', 'д. 9', 'd. 9'],
  ['пр. Абая, 5', 'Abay ave., 5', 'пр. Абая, 7', 'Abay ave., 7'],
  ['пр. Абая, 5', 'Abay ave., 5', 'пр. Мира, 5', 'pr. Mira, 5'],
  ['Омск', '', 'Омск', 'Omsk'],
  ['Омск', 'Omsk', '', ''],
])('"%s", abroad "%s", becomes "%s"', (before, latin, now, expected) =>
  expect(latinAfter(before, latin, now)).toBe(expected),
)
