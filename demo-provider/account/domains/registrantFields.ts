/** What the registrar asks of a registrant, zone by zone. */
import { toUnicode } from '@/core/text/domainNames'
import type { FieldSpecification, FieldType, PersonType } from '@/service-definitions/domainRegistrar.v1'
import {
  ExtraRegistrationField,
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'

/** One without a label is sent, but not shown. */
type Row = [name: string, label?: string, type?: FieldType]
type Groups = Record<string, Row[]>

const name = (Field: typeof PersonField | typeof LegalField): Row[] => [
  [Field.LOCAL_NAME, 'ФИО'],
  [Field.INTERNATIONAL_NAME, 'ФИО латиницей'],
]
const addressAndContacts = (Field: typeof PersonField | typeof LegalField): Groups => ({
  'Почтовый адрес': [
    [Field.LOCAL_ADDRESS, 'Адрес'],
    [Field.COUNTRY, 'Страна', 'COUNTRY'],
    [Field.POSTAL_CODE, 'Индекс'],
    [Field.LOCAL_STATE, 'Регион'],
    [Field.LOCAL_CITY, 'Город'],
    [Field.INTERNATIONAL_STATE],
    [Field.INTERNATIONAL_CITY],
    [Field.INTERNATIONAL_ADDRESS],
  ],
  Контакты: [
    [Field.SECURITY_VOICE, 'Телефон', 'PHONE'],
    [Field.SECURITY_EMAIL, 'E-mail', 'EMAIL'],
    [Field.VOICE],
    [Field.EMAIL],
  ],
})

const flat: Record<PersonType, Groups> = {
  PERSON: { Владелец: name(PersonField), ...addressAndContacts(PersonField) },
  LEGAL: {
    Организация: [
      [LegalField.LOCAL_ORG, 'Организация'],
      [LegalField.INTERNATIONAL_ORG, 'Организация латиницей'],
      ...name(LegalField),
    ],
    ...addressAndContacts(LegalField),
  },
}
const russian: Record<PersonType, Groups> = {
  PERSON: {
    'Паспортные данные': [
      [PersonField.RUSSIAN_ID_TYPE],
      [PersonField.RUSSIAN_ID_NUMBER, 'Серия и номер паспорта'],
      [PersonField.RUSSIAN_ID_ISSUED_DATE, 'Дата выдачи', 'DATE'],
      [PersonField.RUSSIAN_ID_ISSUED_BY, 'Кем выдан'],
      [PersonField.RUSSIAN_BIRTHDAY, 'Дата рождения', 'DATE'],
      [PersonField.RUSSIAN_TAXPAYER_NUMBER, 'ИНН'],
    ],
  },
  LEGAL: {
    Реквизиты: [
      [LegalField.RUSSIAN_TAXPAYER_NUMBER, 'ИНН'],
      [LegalField.RUSSIAN_KPP_NUMBER, 'КПП'],
      [LegalField.RUSSIAN_LEGAL_ADDRESS, 'Юридический адрес'],
      [LegalField.RUSSIAN_LEGAL_COUNTRY, 'Страна регистрации', 'COUNTRY'],
      [LegalField.RUSSIAN_LEGAL_POSTAL_CODE, 'Индекс юридического адреса'],
      [LegalField.RUSSIAN_LEGAL_STATE, 'Регион юридического адреса'],
      [LegalField.RUSSIAN_LEGAL_CITY, 'Город юридического адреса'],
    ],
  },
}
const ownFields: Partial<Record<string, Groups>> = {
  kz: {
    'Сервер в Казахстане': [
      [ExtraRegistrationField.KAZAKHSTAN_SERVER_REGION, 'Регион сервера'],
      [ExtraRegistrationField.KAZAKHSTAN_SERVER_CITY, 'Город сервера'],
      [ExtraRegistrationField.KAZAKHSTAN_SERVER_ADDRESS, 'Адрес сервера'],
    ],
  },
  дети: { Сайт: [[ExtraRegistrationField.DOMAIN_PURPOSE, 'Назначение домена']] },
}

const labels: Partial<Record<string, [label: string, type?: FieldType]>> = {
  LAST_NAME: ['Фамилия'],
  FIRST_NAME: ['Имя'],
  MIDDLE_NAME: ['Отчество'],
  ORG: ['Организация'],
  TAXPAYER_NUMBER: ['ИНН'],
  KPP_NUMBER: ['КПП'],
  BIRTHDAY: ['Дата рождения', 'DATE'],
  ID_SERIES: ['Серия документа'],
  ID_NUMBER: ['Номер документа'],
  ID_ISSUED_DATE: ['Дата выдачи', 'DATE'],
  ID_ISSUED_BY: ['Кем выдан'],
  COUNTRY: ['Страна', 'COUNTRY'],
  POSTAL_CODE: ['Индекс'],
  REGION: ['Регион'],
  CITY: ['Город'],
  STREET: ['Улица'],
  HOUSE: ['Дом'],
  FLAT: ['Квартира'],
  SECURITY_VOICE: ['Телефон', 'PHONE'],
  SECURITY_EMAIL: ['E-mail', 'EMAIL'],
}
const normalized = (Field: Record<string, string>): Groups => ({
  Владелец: Object.entries(Field).map(([member, name]) => [name, ...(labels[member] ?? [])]),
})

function groupsOf(type: PersonType, zone: string): Groups {
  if (zone === 'su') return normalized(type === 'LEGAL' ? NormalizedOrgField : NormalizedPersonField)
  return { ...flat[type], ...(['ru', 'рф'].includes(zone) && russian[type]), ...ownFields[zone] }
}

export const specificationOf = (type: PersonType, fqdn: string): FieldSpecification[] =>
  Object.entries(groupsOf(type, toUnicode(fqdn).replace(/^[^.]*\./, '')))
    .flatMap(([group_title, rows]) => rows.map((row) => ({ group_title, row })))
    .map(({ group_title, row: [name, label, field_type = 'STRING'] }, index) => ({
      name,
      label,
      field_type,
      group_title: label ? group_title : '',
      description: field_type === 'DATE' ? 'ДД.ММ.ГГГГ' : '',
      weight: label ? index + 1 : 0,
      confirmation_weight: label ? index + 1 : 0,
      // These fields only repeat others, and the panel fills them in.
      repeatable: !label && /-(international|voice|email)/.test(name),
    }))
