/**
 * One person behind two field sets. The registrar keeps him as it was asked for a zone: "whole", with one text each for name,
 * document and street, or "in parts". This is the only place that makes one of the other.
 */
import type { PersonType, RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import {
  LegalField as L,
  NormalizedOrgField as O,
  NormalizedPersonField as N,
  PersonField as P,
} from '@/service-definitions/registrantFields'
import { DocumentType } from '@/service-definitions/vinta.v1'
import { formatStreetLine, readStreetLine, type Address } from './fields/address'
import { latinTwinOf, setPersonField, toLatinText, toStraightQuotes } from './fields/personFields'
import { DEFAULT_NORMALIZED_PERSON_FORM, DEFAULT_PERSON_FORM, type PersonForm } from './personForm'

type Values = Partial<Record<string, string>>

const joined = (parts: (string | undefined)[], separator = ' ') => parts.filter(Boolean).join(separator)

export function splitName(name = '') {
  const [last_name = '', first_name = '', ...patronymic] = name.trim().split(/\s+/)
  return { last_name, first_name, middle_name: patronymic.join(' ') }
}

function likeness(one = '', other = '') {
  const latin = toLatinText(other).toLowerCase()
  const end = [...one.toLowerCase()].findIndex((letter, index) => letter !== latin[index])
  return end < 0 ? one.length : end
}
/** Abroad the surname is often the last word. An initial stands for no patronymic. */
export function splitLatinName(latin: string, local: string) {
  const words = latin.trim().split(/\s+/)
  const [surname, given] = local.trim().split(/\s+/)
  const surnameFirst = [words.at(-1)!, ...words.slice(0, -1)]
  const fit = ([first, second]: string[]) => likeness(first, surname) + likeness(second, given)
  // A single matching letter proves nothing.
  const { middle_name, ...name } = splitName((fit(surnameFirst) > fit(words) + 1 ? surnameFirst : words).join(' '))
  return { ...name, middle_name: middle_name.length > 1 ? middle_name : '' }
}

/** Two parts behind one input. Joining gives back exactly what was split, so that a blank just typed is not swallowed. */
export function splitDocumentNumber(typed: string) {
  const [, series = '', number = typed] = /^(\S+)\s(.*)$/.exec(typed) ?? []
  return { series, number }
}
export const joinDocumentNumber = (series = '', number = '') => (series ? `${series} ${number}` : number)

const documentNames: Partial<Record<string, string>> = {
  [DocumentType.RF_PASSPORT]: 'Паспорт', // ru only
  [DocumentType.FRGN_PASS]: 'Заграничный паспорт', // ru only
  [DocumentType.MLTR_ID]: 'Военный билет', // ru only
  [DocumentType.FID_DOC]: 'Документ иностранного гражданина', // ru only
}
const documentKindOf = (name = '') =>
  Object.keys(documentNames).find((kind) => documentNames[kind]?.toLowerCase() === name.trim().toLowerCase()) ?? ''
/** As one text, a foreigner's passport is a "passport" too. */
export const passportKindOf = (number: string) =>
  /^\d{4}\s?\d{6}$/.test(number.trim()) ? DocumentType.RF_PASSPORT : DocumentType.FID_DOC

/** Fields that are copied together or not at all: half of one address and half of another would make a third. */
interface Group {
  whole: string[]
  parts: string[]
  /** In the order of `parts`, from the values of `whole`; and back. */
  split: (whole: string[]) => (string | undefined)[]
  join: (parts: string[]) => (string | undefined)[]
}
const same = (pairs: [whole: string, part: string][]): Group => ({
  whole: pairs.map(([whole]) => whole),
  parts: pairs.map(([, part]) => part),
  split: (values) => values,
  join: (values) => values,
})

const streetParts = ['STREET', 'HOUSE', 'BUILDING', 'FRAME', 'FLAT', 'ADDITIONAL_INFO'] as const
type AddressParts = Record<
  'COUNTRY' | 'POSTAL_CODE' | 'REGION' | 'AREA' | 'CITY' | (typeof streetParts)[number],
  string
>

const address = (
  whole: [country: string, postalCode: string, state: string, city: string, line: string],
  Part: AddressParts,
): Group => ({
  whole,
  parts: [Part.COUNTRY, Part.POSTAL_CODE, Part.REGION, Part.CITY, Part.AREA, ...streetParts.map((part) => Part[part])],
  split([country, postalCode, state, city, line = '']) {
    const street = readStreetLine(line)
    return [country, postalCode, state, city, '', ...streetParts.map((part) => street[part])]
  },
  join([country, postalCode, region, city, area, ...rest]) {
    const street: Address = Object.fromEntries(streetParts.map((part, index) => [part, rest[index]]))
    return [country, postalCode, joined([region, area], ', '), city, formatStreetLine(street)]
  },
})

const legalParts = Object.fromEntries(
  (['COUNTRY', 'POSTAL_CODE', 'REGION', 'AREA', 'CITY', ...streetParts] as const).map((part) => [
    part,
    O[`LEGAL_${part}`],
  ]),
) as AddressParts

const names: Record<PersonType, Group> = {
  PERSON: {
    whole: [P.LOCAL_NAME],
    parts: [N.LAST_NAME, N.FIRST_NAME, N.MIDDLE_NAME],
    split: ([name]) => Object.values(splitName(name)),
    join: (parts) => [joined(parts)],
  },
  LEGAL: { ...same([[L.LOCAL_ORG, O.ORG]]), split: (name) => name.map(toStraightQuotes) },
}
const groups: Record<PersonType, Group[]> = {
  PERSON: [
    names.PERSON,
    same([[P.RUSSIAN_BIRTHDAY, N.BIRTHDAY]]),
    same([[P.RUSSIAN_TAXPAYER_NUMBER, N.TAXPAYER_NUMBER]]),
    {
      whole: [P.RUSSIAN_ID_NUMBER, P.RUSSIAN_ID_TYPE, P.RUSSIAN_ID_ISSUED_DATE, P.RUSSIAN_ID_ISSUED_BY],
      parts: [N.ID_NUMBER, N.ID_SERIES, N.ID_TYPE, N.ID_ISSUED_DATE, N.ID_ISSUED_BY, N.ID_EXPIRY_DATE],
      split([typed = '', kind, ...issued]) {
        const { series, number } = splitDocumentNumber(typed)
        const found = documentKindOf(kind || documentNames.RF_PASSPORT)
        return [number, series, typed && found === DocumentType.RF_PASSPORT ? passportKindOf(typed) : found, ...issued]
      },
      join: ([number, series, kind = '', ...issued]) => [
        joinDocumentNumber(series, number),
        number && (documentNames[kind || DocumentType.RF_PASSPORT] ?? ''),
        ...issued,
      ],
    },
    address([P.COUNTRY, P.POSTAL_CODE, P.LOCAL_STATE, P.LOCAL_CITY, P.LOCAL_ADDRESS], N),
    same([[P.SECURITY_VOICE, N.SECURITY_VOICE]]),
    same([[P.SECURITY_EMAIL, N.SECURITY_EMAIL]]),
  ],
  LEGAL: [
    names.LEGAL,
    same([
      [L.RUSSIAN_TAXPAYER_NUMBER, O.TAXPAYER_NUMBER],
      [L.RUSSIAN_KPP_NUMBER, O.KPP_NUMBER],
    ]),
    address([L.COUNTRY, L.POSTAL_CODE, L.LOCAL_STATE, L.LOCAL_CITY, L.LOCAL_ADDRESS], O),
    address(
      [
        L.RUSSIAN_LEGAL_COUNTRY,
        L.RUSSIAN_LEGAL_POSTAL_CODE,
        L.RUSSIAN_LEGAL_STATE,
        L.RUSSIAN_LEGAL_CITY,
        L.RUSSIAN_LEGAL_ADDRESS,
      ],
      legalParts,
    ),
    same([[L.SECURITY_VOICE, O.SECURITY_VOICE]]),
    same([[L.SECURITY_EMAIL, O.SECURITY_EMAIL]]),
  ],
}

function translate(group: Group, values: Values, inParts: boolean): Values {
  const [from, to] = inParts ? [group.whole, group.parts] : [group.parts, group.whole]
  const given = from.map((name) => values[name] ?? '')
  if (!given.some(Boolean)) return {}
  const made = inParts ? group.split(given) : group.join(given)
  return Object.fromEntries(to.map((name, index) => [name, made[index] ?? '']))
}

const savedValues = ({ field = [] }: Pick<RegistrarPerson, 'field'>): Values =>
  Object.fromEntries(
    field
      .filter(({ value }) => value)
      .toReversed()
      .map(({ name, value }) => [name, value]),
  ) // the first entry of a name counts

/**
 * What a saved person lacks in one field set and has in the other. A set that names another is an old copy of him, and gives
 * nothing.
 */
export function valuesOfOtherSet(person: Omit<RegistrarPerson, 'id'>, inParts: boolean): Values {
  const values = savedValues(person)
  const nameOf = (texts: Values) =>
    toStraightQuotes(joined(names[person.type][inParts ? 'parts' : 'whole'].map((name) => texts[name])))
  const ownName = nameOf(values)
  const otherName = nameOf(translate(names[person.type], values, inParts))
  if (ownName && otherName && ownName.toLowerCase() !== otherName.toLowerCase()) return {}
  const isMissing = (group: Group) => group[inParts ? 'parts' : 'whole'].every((name) => !values[name])
  const missing = groups[person.type].filter(isMissing).map((group) => translate(group, values, inParts))
  return Object.assign({}, ...missing) as Values
}

/** Whether both sets say the same, or only one of them says anything. One way alone would tell "д 9" from "д. 9". */
const agrees = (group: Group, values: Values) =>
  [true, false].some((inParts) =>
    Object.entries(translate(group, values, inParts)).every(
      ([name, value = '']) => toStraightQuotes(value) === toStraightQuotes(values[name] ?? ''),
    ),
  )

/** The fields in which the two sets contradict each other: he may have been corrected on another device. */
export function contradictionsIn(person: RegistrarPerson) {
  const values = savedValues(person)
  return groups[person.type]
    .filter((group) => !agrees(group, values))
    .flatMap(({ whole, parts }) => [...whole, ...parts])
}

const withLatin = (names: string[]) => names.flatMap((name) => [name, latinTwinOf(name) ?? name])

/** The fields of the other set that no longer say the same as those just saved: a list for what belongs together. */
export function outdatedBy(saved: string[], person: Omit<RegistrarPerson, 'id'>) {
  const values = savedValues(person)
  const isSaved = (names: string[]) => names.some((name) => saved.includes(name))
  return groups[person.type]
    .filter((group) => !agrees(group, values))
    .map((group) => [group.whole, group.parts])
    .flatMap((sets) => (sets.some(isSaved) ? sets.filter((names) => !isSaved(names)).map(withLatin) : []))
}

/** For showing only: the person's data in the "whole" set. `inParts`: the other set was asked for last. */
export function wholeValues(person: Omit<RegistrarPerson, 'id'>, inParts = false): Values {
  const values = savedValues(person)
  if (!inParts) return { ...values, ...valuesOfOtherSet(person, false) }
  return Object.assign({}, ...groups[person.type].map((group) => translate(group, values, false))) as Values
}

const latinNames: Record<PersonType, [local: string, latin: string][]> = {
  PERSON: [[P.LOCAL_NAME, P.INTERNATIONAL_NAME]],
  LEGAL: [
    [L.LOCAL_ORG, L.INTERNATIONAL_ORG],
    [L.LOCAL_NAME, L.INTERNATIONAL_NAME],
  ],
}

/** Names in Latin letters have an input in the whole set alone: what the customer has put right there counts in both. */
function keepLatinNames({ type, fields, ...form }: PersonForm, inParts: boolean): PersonForm {
  const corrected = latinNames[type].filter(
    ([local, latin]) => fields[latin] && fields[latin] !== toLatinText(fields[local] ?? ''),
  )
  if (!inParts) return { ...form, type, fields, ownLatin: corrected.map(([, latin]) => latin) }
  const [local, latin] = corrected[0] ?? ['', '']
  const { [local]: name = '', [latin]: latinName = '' } = fields
  const { parts } = names[type]
  const isSameName = name && joined(parts.map((part) => fields[part])) === toStraightQuotes(name)
  const texts = type === 'PERSON' ? Object.values(splitLatinName(latinName, name)) : [latinName]
  // Many a passport has a patronymic in one alphabet only.
  const isAlike = parts.every((part, index) => Boolean(fields[part]) === Boolean(texts[index]) || index === 2)
  if (isSameName && isAlike) parts.forEach((part, index) => (fields[latinTwinOf(part)!] = texts[index]!))
  return { ...form, type, fields }
}

/** A saved person over the blank record: what he lacks is empty or has its default. */
export function toPersonForm(person: Omit<RegistrarPerson, 'id'>, blankForm = DEFAULT_PERSON_FORM): PersonForm {
  const saved = savedValues(person)
  const fields = Object.assign({ ...blankForm.fields }, saved) as PersonForm['fields']
  for (const [name, value = ''] of Object.entries(saved)) {
    const latinTwin = latinTwinOf(name)
    if (latinTwin && !saved[latinTwin]) fields[latinTwin] = toLatinText(value)
  }
  const form = { type: person.type, fields }
  const inParts = blankForm === DEFAULT_NORMALIZED_PERSON_FORM
  const others = valuesOfOtherSet(person, inParts)
  for (const [name, value] of Object.entries(others)) {
    if (!value) continue
    fields[name] = '' // a saved Latin country doesn't stand for the default one
    setPersonField(form, name, value)
  }
  const { whole, parts } = names[person.type]
  const latinName = joined(parts.map((part) => saved[latinTwinOf(part)!]))
  if (others[whole[0]!] && latinName) fields[latinTwinOf(whole[0]!)!] = latinName
  return keepLatinNames(form, inParts)
}

/** The newest data of a saved person (`now`), without the fields that the customer has edited in his form. */
export function changesBeside({ type, fields }: PersonForm, before: PersonForm, now: PersonForm) {
  const together = groups[type].map(({ whole, parts }) => withLatin([...whole, ...parts]))
  const isFree = (name: string) => {
    const names = together.find((group) => group.includes(name)) ?? [name]
    return names.every((other) => !(other in before.fields) || fields[other] === before.fields[other])
  }
  return Object.fromEntries(Object.entries(now.fields).filter(([name]) => isFree(name)))
}
