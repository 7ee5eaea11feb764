/** What the registries want to know of the administrator of a domain that is transferred. */
import type { PersonType } from '@/service-definitions/domainRegistrar.v1'
import { LegalField, PersonField } from '@/service-definitions/registrantFields'
import { findByCode } from '@/uikit/fields/countries'
import { readPersonField, toShownDate } from '../persons/fields/personFields'
import type { TransferForm } from '../persons/payloads'
import type { PersonForm } from '../persons/personForm'

type FieldSet = typeof PersonField | typeof LegalField

const address = (Field: FieldSet) => [
  Field.COUNTRY,
  Field.POSTAL_CODE,
  Field.LOCAL_STATE,
  Field.LOCAL_CITY,
  Field.LOCAL_ADDRESS,
]
const international = (Field: FieldSet) => [
  Field.LOCAL_NAME,
  Field.INTERNATIONAL_NAME,
  Field.COUNTRY,
  Field.POSTAL_CODE,
  Field.LOCAL_STATE,
  Field.INTERNATIONAL_STATE,
  Field.LOCAL_CITY,
  Field.INTERNATIONAL_CITY,
  Field.LOCAL_ADDRESS,
  Field.INTERNATIONAL_ADDRESS,
  Field.SECURITY_EMAIL,
  Field.SECURITY_VOICE,
]

const nationalFields = {
  PERSON: [
    PersonField.LOCAL_NAME,
    ...address(PersonField),
    PersonField.RUSSIAN_BIRTHDAY,
    PersonField.RUSSIAN_ID_TYPE,
    PersonField.RUSSIAN_ID_NUMBER,
    PersonField.RUSSIAN_ID_ISSUED_DATE,
    PersonField.RUSSIAN_ID_ISSUED_BY,
  ],
  LEGAL: [LegalField.LOCAL_ORG, ...address(LegalField), LegalField.RUSSIAN_TAXPAYER_NUMBER],
}
const internationalFields = {
  PERSON: international(PersonField),
  LEGAL: [LegalField.LOCAL_ORG, LegalField.INTERNATIONAL_ORG, ...international(LegalField)],
}

export const administratorFields = (type: PersonType, isNational: boolean): string[] =>
  (isNational ? nationalFields : internationalFields)[type]

/** As read, and with the lines that the national registries take. */
export function toTransferForm(person: PersonForm): TransferForm {
  const typed = Object.entries(person.fields)
  const fields = Object.fromEntries(typed.map(([name, value]) => [name, readPersonField(name, value)]))
  const value = (name: string) => fields[name] ?? ''
  function location(Field: FieldSet) {
    const [country = '', ...rest] = address(Field).map(value)
    return [findByCode(country)?.name, ...rest].filter(Boolean).join(', ')
  }
  const document = [
    `${value(PersonField.RUSSIAN_ID_TYPE)}:`,
    value(PersonField.RUSSIAN_ID_NUMBER),
    toShownDate(value(PersonField.RUSSIAN_ID_ISSUED_DATE)),
    value(PersonField.RUSSIAN_ID_ISSUED_BY),
  ]
  return {
    type: person.type,
    fields,
    birthday: toShownDate(value(PersonField.RUSSIAN_BIRTHDAY)),
    personLocation: location(PersonField),
    legalLocation: location(LegalField),
    idInfo: document.join(' ').trim().replace(/^:\s*/, ''),
  }
}
