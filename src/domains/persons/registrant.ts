/** Which saved persons may hold a new domain, and what is sent of one. */
import { settings } from '@/config'
import { DomainPersonType } from '@/service-definitions/domainPersons'
import {
  PersonType,
  type FieldSpecification,
  type PersonFieldValue,
  type RegistrarPerson,
} from '@/service-definitions/domainRegistrar.v1'
import {
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import type { OrganizationInfo } from '@/settings'
import { toShownName } from '../domainRules'
import { commonEnds, nameWords, readPersonField, toStoredDate } from './fields/personFields'
import { contradictionsIn, valuesOfOtherSet, wholeValues } from './fieldSets'
import { getPersonFieldValue, isSoleTraderPerson, soleTraderFields, type PersonForm } from './personForm'

/** The id of a person who isn't saved yet. */
export const NEW_PERSON = 'new'

export const toPersonType = (kind: DomainPersonType): PersonType =>
  kind === DomainPersonType.LegalEntity ? PersonType.LEGAL : PersonType.PERSON

export function fieldSetOf(type: PersonType, isNormalized: boolean) {
  if (type === PersonType.LEGAL) return isNormalized ? NormalizedOrgField : LegalField
  return isNormalized ? NormalizedPersonField : PersonField
}

/** The customer has to check his data: a required field is filled only in the other field set, or differs there. */
export function isDoubtful(person: RegistrarPerson, specification: FieldSpecification[], isNormalized: boolean) {
  const others = valuesOfOtherSet(person, isNormalized)
  const contradictions = contradictionsIn(person)
  return specification.some(({ name }) => others[name] || contradictions.includes(name))
}

const toZoneName = (zone: string) => toShownName(zone).toLowerCase()

/** Empty where a registrant may come from anywhere. */
export const countriesOfZone = (zone: string) => settings.ZONE_COUNTRY_RESTRICTIONS[toZoneName(zone)] ?? []

export function offeredPersons(persons: RegistrarPerson[], zone: string) {
  const countries = countriesOfZone(zone)
  const countryOf = (person: RegistrarPerson) =>
    [false, true].map((inParts) => getPersonFieldValue(person, fieldSetOf(person.type, inParts).COUNTRY)).find(Boolean)
  return countries.length ? persons.filter((person) => countries.includes(countryOf(person) ?? '')) : persons
}

/** An organisation's number has ten digits. */
export const hasPersonalTaxpayerNumber = ({ taxpayerNumber }: OrganizationInfo) => taxpayerNumber.length === 12

export function kindOfPerson(person: RegistrarPerson) {
  if (person.type === PersonType.LEGAL) return DomainPersonType.LegalEntity
  return isSoleTraderPerson(person) ? DomainPersonType.SoleTrader : DomainPersonType.PhysicalPerson
}

export function kindOfCustomer(info: OrganizationInfo | undefined) {
  if (!info?.isOrganization || !info.taxpayerNumber) return DomainPersonType.PhysicalPerson
  return hasPersonalTaxpayerNumber(info) ? DomainPersonType.SoleTrader : DomainPersonType.LegalEntity
}

const russianData = {
  PERSON: [
    PersonField.RUSSIAN_ID_TYPE,
    PersonField.RUSSIAN_ID_NUMBER,
    PersonField.RUSSIAN_ID_ISSUED_DATE,
    PersonField.RUSSIAN_ID_ISSUED_BY,
    PersonField.RUSSIAN_BIRTHDAY,
  ],
  LEGAL: [
    LegalField.RUSSIAN_TAXPAYER_NUMBER,
    LegalField.RUSSIAN_KPP_NUMBER,
    LegalField.RUSSIAN_LEGAL_COUNTRY,
    LegalField.RUSSIAN_LEGAL_POSTAL_CODE,
    LegalField.RUSSIAN_LEGAL_STATE,
    LegalField.RUSSIAN_LEGAL_CITY,
    LegalField.RUSSIAN_LEGAL_ADDRESS,
  ],
}
/** These zones also ask about the domain itself, such as where its server stands. */
const zonesWithOwnFields = ['kz', 'дети'] // ru only

/** Whether a saved person is worth offering to the registrar as he is. */
export function mayPassUnseen(person: RegistrarPerson, zone: string, isNormalized: boolean) {
  if (zonesWithOwnFields.includes(toZoneName(zone))) return false
  const has = (name: string) => Boolean(getPersonFieldValue(person, name))
  const [ownName, organisation] = isNormalized
    ? [NormalizedPersonField.LAST_NAME, NormalizedOrgField.ORG]
    : [PersonField.LOCAL_NAME, LegalField.LOCAL_ORG]
  // Whoever was saved in the other field set has nothing that could be sent as it is.
  if (!has(person.type === PersonType.LEGAL ? organisation : ownName)) return false
  return isNormalized || toZoneName(zone) !== 'ru' || russianData[person.type].every(has)
}

/** What the registrar checks and then saves. */
export interface PersonRequest {
  /** The saved person's id, or `NEW_PERSON`. */
  id: string
  type: PersonType
  field: PersonFieldValue[]
}

export function savedPersonRequest(
  { id, type, field = [] }: RegistrarPerson,
  specification: FieldSpecification[],
  isNormalized: boolean,
): PersonRequest {
  const parts: string[] = Object.values(fieldSetOf(type, true))
  const isFiltered = isNormalized || field.some(({ name }) => parts.includes(name))
  const isAskedFor = ({ name }: PersonFieldValue) => specification.some((asked) => asked.name === name)
  return { id, type, field: isFiltered ? field.filter(isAskedFor) : field }
}

const dateFields: string[] = [
  PersonField.RUSSIAN_ID_ISSUED_DATE,
  PersonField.RUSSIAN_BIRTHDAY,
  NormalizedPersonField.ID_ISSUED_DATE,
  NormalizedPersonField.ID_EXPIRY_DATE,
  NormalizedPersonField.BIRTHDAY,
]

export const appliesTo = (kind: DomainPersonType, name: string) =>
  kind === DomainPersonType.SoleTrader || !soleTraderFields.includes(name)

/** If the kind was changed (sole trader or not), a new person is saved, and the old one keeps his domains. */
export function staysOfHisKind(person: RegistrarPerson, specification: FieldSpecification[], kind: DomainPersonType) {
  const tellsKinds = specification.some(({ name }) => soleTraderFields.includes(name))
  return !tellsKinds || isSoleTraderPerson(person) === (kind === DomainPersonType.SoleTrader)
}

const identities = {
  PERSON: {
    name: PersonField.LOCAL_NAME,
    marks: [PersonField.RUSSIAN_ID_NUMBER, PersonField.RUSSIAN_BIRTHDAY, PersonField.RUSSIAN_TAXPAYER_NUMBER],
  },
  LEGAL: { name: LegalField.LOCAL_ORG, marks: [LegalField.RUSSIAN_TAXPAYER_NUMBER] },
}

/** Letters from the first that differs to the last. */
function differenceOf(one = '', other = '') {
  const { start, end } = commonEnds(one, other)
  return Math.max(one.length, other.length) - start - end
}

/** Somebody else's data typed over a saved person's are no correction: they would take his domains from him. */
export function isCorrected(saved: RegistrarPerson, typed: PersonRequest, isNormalized: boolean) {
  const { name, marks } = identities[saved.type]
  const before = wholeValues(saved)
  const after = wholeValues(typed, isNormalized)
  const oldWords = nameWords(before[name])
  const newWords = nameWords(after[name])
  const known = marks.filter((mark) => before[mark] && after[mark])
  // Two digits are a typing error, as are two that have changed places.
  const keptMarks = known.filter((mark) => differenceOf(before[mark], after[mark]) <= 2)
  // A company may take another name, but never another number.
  if (saved.type === PersonType.LEGAL && known.length) return keptMarks.length > 0
  // A namesake has another passport and another birthday.
  if (!oldWords.length || oldWords.join() === newWords.join()) return keptMarks.length > 0 || known.length < 2
  const isKept = (word: string) => newWords.some((newWord) => differenceOf(word, newWord) <= 1)
  const keptWords = oldWords.filter(isKept)
  // Another man's name over the same passport: the passport was overlooked.
  if (known.length && keptMarks.length === known.length) return keptWords.length > 0
  // A marriage changes the surname; a sister has another given name.
  if (oldWords[1] && !isKept(oldWords[1])) return false
  return keptMarks.length > 0 || (!known.length && keptWords.length > 0 && keptWords.length >= oldWords.length - 1)
}

/** All that the registrar asks for, shown or not. */
export function typedPersonRequest(
  { id, type, fields }: PersonForm & { id: string },
  specification: FieldSpecification[],
  kind: DomainPersonType,
): PersonRequest {
  const field = specification
    .filter(({ name }) => appliesTo(kind, name))
    .map(({ name }) => {
      const line = readPersonField(name, fields[name])
      const value = /(taxpayer|kpp)Number$/.test(name) ? line.replaceAll(' ', '') : line // papers write it in groups
      return { name, value: dateFields.includes(name) ? toStoredDate(value) : value }
    })
  return { id, type, field }
}
