/**
 * An administrator as the edit form holds him. His fields go by the dotted paths under which the registrar refuses them:
 * "post_address.city". The registrar keeps either the older record, with one text each for name, document and street, or
 * the structured one.
 */
import {
  DomainPersonAddressField,
  DomainPersonType,
  type DomainPerson,
  type PersonAddress,
  type PersonControl,
} from '@/service-definitions/domainPersons'
import { findByCode } from '@/uikit/fields/countries'
import { readLine } from '@/uikit/fields/typed'
import { capitalize } from '@/uikit/utilities'
import { readStreetLine } from '../../persons/fields/address'
import { latinAfter, toLatinText, toStoredDate } from '../../persons/fields/personFields'
import {
  joinDocumentNumber,
  passportKindOf,
  splitDocumentNumber,
  splitLatinName,
  splitName,
} from '../../persons/fieldSets'
import { NEW_PERSON_ID } from '../../persons/personForm'

export const isHidden = ({ person }: PersonControl) => !person.hash
export const isEditable = ({ person }: PersonControl) => !person.is_invalid && !person.is_locked
/** One marked record is enough: then all are edited in the structured form. */
export const hasStructuredRecords = (controls: PersonControl[]) =>
  controls.some(({ person }) => person.is_normalized !== undefined)

export const copyOf = (person: DomainPerson): DomainPerson => JSON.parse(JSON.stringify(person))

/** As it is judged and sent, without the blanks that no registry takes. */
export const readCopyOf = (person: DomainPerson): DomainPerson =>
  JSON.parse(JSON.stringify(person), (_, value: unknown) => (typeof value === 'string' ? readLine(value) : value))

export const newPerson = (person_type: DomainPersonType): DomainPerson => ({
  id: NEW_PERSON_ID,
  hash: '',
  person_type,
})

/** The older record in the parts of the structured one. */
function inParts(person: DomainPerson): DomainPerson {
  const toParts = ({ locality, ...address }: PersonAddress): PersonAddress => {
    const street = readStreetLine(address.additional_info ?? '')
    const parts = Object.entries(street).map(([member, value]) => [member.toLowerCase(), value])
    return { ...address, region: address.area, area: '', city: locality, ...Object.fromEntries(parts) }
  }
  const copy = copyOf(person)
  const { full_name, international_name = '', identity_document: document } = copy
  if (document?.identifier && !document.number) {
    const type = document.type === 'passport' ? passportKindOf(document.identifier) : document.type
    copy.identity_document = { ...document, type, ...splitDocumentNumber(document.identifier) }
  }
  if (full_name && !copy.last_name) {
    const local = splitName(full_name)
    const latin = splitLatinName(international_name, full_name)
    for (const name of ['last_name', 'first_name', 'middle_name'] as const) {
      if (local[name]) writeField(copy, name, local[name])
      if (local[name] && latin[name]) copy[`international_${name}`] = latin[name]
    }
  }
  for (const name of ['post_address', 'international_post_address', 'legal_address'] as const)
    if (copy[name]?.locality) copy[name] = toParts(copy[name])
  const street = ['street', 'house', 'building', 'frame', 'flat', 'additional_info'].map((part) => ({
    part: `international_post_address.${part}`,
    local: get(copy, `post_address.${part}`),
  }))
  // Only the local line says in known words which number is the house's.
  const isMisread = street.some(({ part, local }) => Boolean(get(copy, part)) !== Boolean(local))
  if (person.post_address?.locality && person.international_post_address?.additional_info && isMisread)
    for (const { part, local } of street) put(copy, part, toLatinText(local))
  return copy
}

type NameParts = Pick<DomainPerson, 'last_name' | 'first_name' | 'middle_name'>

/** A record that awaits normalization gives way to the registrar's own reading of it. */
export function structuredCopy(original: DomainPerson): DomainPerson {
  const person = copyOf(original)
  const parsed = person.normalize_order?.parsed_data
  if (person.is_normalized === 1) return person
  if (!parsed) return inParts(person)
  const { full_name, international_name, ...fields } = parsed
  const local = (full_name ?? {}) as NameParts
  const latin = (international_name ?? {}) as NameParts
  return {
    id: person.id ?? 0,
    hash: person.hash ?? '',
    person_type: person.person_type ?? DomainPersonType.PhysicalPerson,
    is_normalized: 1,
    ...fields,
    last_name: local.last_name ?? '',
    first_name: local.first_name ?? '',
    middle_name: local.middle_name ?? '',
    international_last_name: latin.last_name ?? '',
    international_first_name: latin.first_name ?? '',
    international_middle_name: latin.middle_name ?? '',
  }
}

/** For showing only. Contacts and whatever else the registrar's reading lacks come from the record itself. */
export const shownCopy = (person: DomainPerson, isStructured: boolean): DomainPerson =>
  isStructured ? { ...person, ...structuredCopy(person) } : person

/** One input holds series and number; it goes by the name of the first. */
export const DOCUMENT_NUMBER = 'identity_document.series'
const datePaths = ['birthday', 'identity_document.issue_date', 'identity_document.expiry_date']

type Texts = Record<string, string>

function get(person: DomainPerson, path: string) {
  const [name, part] = path.split('.') as [keyof DomainPerson, string?]
  return String((part ? (person[name] as Texts | undefined)?.[part] : person[name]) ?? '')
}
function put(person: DomainPerson, path: string, value: string) {
  const [name, part] = path.split('.') as [keyof DomainPerson, string?]
  Object.assign(person, { [name]: part ? { ...(person[name] as Texts | undefined), [part]: value } : value })
}

export function readField(person: DomainPerson, path: string) {
  if (path === DOCUMENT_NUMBER) return joinDocumentNumber(get(person, path), get(person, 'identity_document.number'))
  return get(person, path) || (path.endsWith('_address.country_code') ? 'RU' : '')
}

/** "иванов иван иванович" is "Ivan I Ivanov" abroad. */
function toInternationalName(name: string) {
  const words = name.trim().split(/\s+/).map(capitalize)
  const [surname, given, patronymic = ''] = words
  const isRussianName = /[а-яё]/i.test(name) && words.length === 3
  return toLatinText((isRussianName ? [given, patronymic.charAt(0), surname] : words).join(' '))
}

/** Also writes the field's twin in Latin letters. */
export function writeField(person: DomainPerson, path: string, value: string) {
  if (path === DOCUMENT_NUMBER) {
    person.identity_document = { ...person.identity_document, ...splitDocumentNumber(value) }
    return
  }
  if (/^(post_address\.|(last|first|middle|company)_name$)/.test(path)) {
    const latinPath = `international_${path}`
    put(person, latinPath, latinAfter(get(person, path), get(person, latinPath), value))
  }
  put(person, path, datePaths.includes(path) ? toStoredDate(value) : value)
  if (path === 'full_name') person.international_name = toInternationalName(value)
}

/** A record may come without what the registry gets in Latin letters. A part that is there was perhaps put right by hand. */
export function completeLatin(person: DomainPerson) {
  const address = [
    'region',
    'area',
    'city',
    'locality',
    'street',
    'house',
    'building',
    'frame',
    'flat',
    'additional_info',
  ]
  const groups = [
    ['last_name', 'first_name', 'middle_name'],
    ['company_name'],
    address.map((part) => `post_address.${part}`),
  ]
  for (const paths of groups)
    if (!paths.some((path) => get(person, `international_${path}`)))
      for (const path of paths) if (get(person, path)) writeField(person, path, get(person, path))
  if (person.full_name && !person.international_name) writeField(person, 'full_name', person.full_name)
}

/** The older record holds a country's name beside its code. */
export function writeOlderField(person: DomainPerson, path: string, value: string) {
  writeField(person, path, value)
  if (path.endsWith('.country_code')) writeField(person, path.replace(/code$/, 'name'), findByCode(value)?.name ?? '')
}

/** In the structured record the phones lie in the country of the postal address. */
export function writeStructuredField(person: DomainPerson, path: string, value: string) {
  writeField(person, path, value)
  if (path !== 'post_address.country_code') return
  person.sms_security_phone = { ...person.sms_security_phone, country_code: value }
  person.phones &&= person.phones.map(({ number = '' }) => ({ country_code: value, number: number.replace(/\s/g, '') }))
}

const addressParts = Object.values(DomainPersonAddressField)
export const hasSeparatePostalAddress = (person: DomainPerson) =>
  addressParts.some((part) => get(person, `post_address.${part}`) !== get(person, `legal_address.${part}`))

export function followLegalAddress(person: DomainPerson) {
  for (const part of addressParts) {
    const [path, value] = [`post_address.${part}`, readField(person, `legal_address.${part}`)]
    // What is the same already keeps its Latin twin, which was perhaps put right by hand.
    if (readField(person, path) !== value) writeStructuredField(person, path, value)
  }
}
