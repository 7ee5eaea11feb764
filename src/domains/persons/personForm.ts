/** A registrant as the forms hold him: the registrar's field names with their texts. */
import { t } from '@/core/text/i18n'
import { PersonType, type RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import {
  ExtraRegistrationField,
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import { DocumentType } from '@/service-definitions/vinta.v1'

export interface PersonForm {
  type: PersonType
  /** A person's fields and an organisation's side by side: changing the type loses nothing. */
  fields: Record<string, string>
  /** The texts in Latin letters that the customer has typed himself: they no longer follow the others. */
  ownLatin?: string[]
}

/** The id of the choice "a new person". Not 0: a missing id reads as that. */
export const NEW_PERSON_ID = -1

const blank = (names: string[]) => Object.fromEntries(names.map((name) => [name, '']))
const namesOf = (...sets: Record<string, string>[]) => sets.flatMap((set) => Object.values(set))
/** A form starts from a copy: `structuredClone(DEFAULT_PERSON_FORM)`. */
const template = (fields: PersonForm['fields']): PersonForm =>
  Object.freeze({ type: PersonType.PERSON, fields: Object.freeze(fields) })

export const DEFAULT_PERSON_FORM = template({
  ...blank(namesOf(PersonField, LegalField, ExtraRegistrationField)),
  [PersonField.COUNTRY]: 'RU',
  [PersonField.RUSSIAN_ID_TYPE]: 'Паспорт', // ru only
  [LegalField.COUNTRY]: 'RU',
  [LegalField.RUSSIAN_LEGAL_COUNTRY]: 'RU',
})

export const DEFAULT_NORMALIZED_PERSON_FORM = template({
  ...blank(
    namesOf(NormalizedPersonField, NormalizedOrgField).filter((name) => name !== NormalizedPersonField.ID_SERIES),
  ),
  [NormalizedPersonField.ID_TYPE]: DocumentType.RF_PASSPORT,
  [NormalizedPersonField.COUNTRY]: 'RU',
  [NormalizedPersonField.INTERNATIONAL_COUNTRY]: 'RU',
  [NormalizedOrgField.COUNTRY]: 'RU',
  [NormalizedOrgField.INTERNATIONAL_COUNTRY]: 'RU',
  [NormalizedOrgField.LEGAL_COUNTRY]: 'RU',
})

export const getPersonFieldValue = ({ field }: Pick<RegistrarPerson, 'field'>, name: string) =>
  field?.find((entry) => entry.name === name)?.value ?? ''

/** Only sole traders are asked for these fields: a person who has them counts as one. */
export const soleTraderFields: string[] = [PersonField.RUSSIAN_TAXPAYER_NUMBER, NormalizedPersonField.TAXPAYER_NUMBER]
export const isSoleTraderPerson = (person: Pick<RegistrarPerson, 'field'>) =>
  soleTraderFields.some((name) => getPersonFieldValue(person, name))

/** As a list names him. The same man is another person as a sole trader. */
export function getRegistrarPersonName(person: RegistrarPerson, isNormalized = false) {
  const value = (name: string) => getPersonFieldValue(person, name)
  // An organisation that was saved in the normalized form has no other name.
  if (person.type !== PersonType.PERSON) return value(LegalField.LOCAL_ORG) || value(NormalizedOrgField.ORG)
  const { LAST_NAME, FIRST_NAME, MIDDLE_NAME } = NormalizedPersonField
  const whole = value(PersonField.LOCAL_NAME)
  const inParts = [LAST_NAME, FIRST_NAME, MIDDLE_NAME].map(value).filter(Boolean).join(' ')
  const name = isNormalized ? inParts || whole : whole || inParts
  return isSoleTraderPerson(person) ? `${t('ИП')} ${name}` : name
}
