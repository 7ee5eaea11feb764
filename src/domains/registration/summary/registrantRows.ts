/** A saved registrant in words, for the last look before the order. */
import { t } from '@/core/text/i18n'
import type { FieldSpecification, RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import {
  ExtraRegistrationField,
  LegalField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import { findByCode } from '@/uikit/fields/countries'
import { ADDRESS_DETAILS } from '../../persons/fields/address'
import { wholeValues } from '../../persons/fieldSets'
import { getPersonFieldValue } from '../../persons/personForm'
import { labelOf, titleOf } from '../person/flatFields'
import { fieldSetOf } from '../../persons/registrant'
import { identityDocumentKinds, toShownDate } from '../../persons/fields/personFields'
import {
  addressRows,
  individualGroups,
  joined,
  organisationGroups,
  row,
  withoutEmpty,
  type Row,
} from '../../persons/rows/personRows'

/**
 * A code that the list of countries doesn't know is shown as it is.
 */
const countryName = (code: string) => findByCode(code)?.name ?? code
const documentName = (kind: string) => identityDocumentKinds().find(({ value }) => value === kind)?.title ?? kind

/**
 * The fields that the registrar wants confirmed, in its order. None where it has no words for one of them, or leaves out a part
 * of the address: a letter would go to the house and not to the flat.
 */
export function buildConfirmationFields(person: RegistrarPerson, specifications: FieldSpecification[]) {
  // Keeps the person's own order for now. A field needs a specification and a value, and must not
  // be repeatable. A private person's field also needs a weight above 0, while for an organisation
  // a missing weight counts as 0 and the field stays.
  const fields = (person.field ?? []).flatMap(({ name, value }) => {
    const specification = specifications.find((known) => known.name === name)
    const weight = specification?.confirmation_weight ?? 0
    const isListed = specification && !specification.repeatable && value && (person.type === 'LEGAL' || weight > 0)
    return isListed ? { name, value, weight, label: specification.label, type: specification.field_type } : []
  })
  // The first country in the person's fields, whatever its weight; the sorting comes later. Any
  // further country is left out of `shown`.
  const country = fields.find(({ type }) => type === 'COUNTRY')
  const shown = fields.filter((field) => field.type !== 'COUNTRY' || field === country)
  const Field: Partial<Record<string, string>> = fieldSetOf(person.type, true)
  // A part of the address is missing only if the person has a value for it and no field carries
  // it. An empty flat is therefore no reason to reject the list.
  const isMissing = (member: string) =>
    getPersonFieldValue(person, Field[member] ?? '') && fields.every(({ name }) => name !== Field[member])
  // It is all or nothing: one row without a label empties the result, and the caller has to take
  // an empty list as a sign to show other rows.
  if (shown.some(({ label }) => !label) || ADDRESS_DETAILS.some(isMissing)) return []
  // `shown` is a new array from `filter`, so sorting in place leaves the person untouched. Fields
  // of equal weight keep the person's order, as for an organisation without weights.
  return shown
    .sort((a, b) => a.weight - b.weight)
    .map(({ name, label = '', value, type }): Row => {
      if (type === 'COUNTRY') return [label, countryName(value)]
      // Every value other than a country or a document kind goes through `toShownDate`, not dates
      // alone; `1990-02-01` comes out as `01.02.1990`.
      return [label, name === NormalizedPersonField.ID_TYPE ? documentName(value) : toShownDate(value)]
    })
}

function latinRows(person: RegistrarPerson, isNormalized: boolean): Row[] {
  const Field: Partial<Record<string, string>> = fieldSetOf(person.type, isNormalized)
  // The members are given without their prefix: `CITY` is read from the field under
  // `INTERNATIONAL_CITY`. Because the record is partial, a member that the field set lacks gives
  // an empty field name instead of a type error, and one list can serve persons and organisations.
  const read = (members: string[], separator?: string) =>
    joined(
      members.map((member) => getPersonFieldValue(person, Field[`INTERNATIONAL_${member}`] ?? '')),
      separator,
    )
  return [
    row(t('Название организации'), read(['ORG'])),
    row(t('ФИО'), read(['NAME', 'LAST_NAME', 'FIRST_NAME', 'MIDDLE_NAME'])),
    row(t('Адрес'), read(isNormalized ? [...ADDRESS_DETAILS] : ['STATE', 'CITY', 'ADDRESS'], ', ')),
  ]
}

/** `isNormalized`: of the field set that the zone has asked for. */
export function registrantGroups(person: RegistrarPerson, isNormalized: boolean) {
  // From here on values are read by the names of the field set that isn't normalized, whichever
  // set the person was saved with. This is why `Field` below is always taken with `false`.
  const values = wholeValues(person, isNormalized)
  const read = (name: string) => values[name] ?? ''
  const Field = fieldSetOf(person.type, false) as typeof PersonField | typeof LegalField
  const postAddress = addressRows({
    country: countryName(read(Field.COUNTRY)),
    region: read(Field.LOCAL_STATE),
    city: read(Field.LOCAL_CITY),
    postalCode: read(Field.POSTAL_CODE),
    streetLine: read(Field.LOCAL_ADDRESS),
  })
  // The other field set doesn't ask for it.
  const expiryDate = isNormalized ? getPersonFieldValue(person, NormalizedPersonField.ID_EXPIRY_DATE) : ''
  const contacts = [row(t('Телефон'), read(Field.SECURITY_VOICE)), row(t('E-mail'), read(Field.SECURITY_EMAIL))]
  // Contacts come last for both types. Groups with nothing to show disappear: an organisation with
  // only its city filled in yields just the address.
  return withoutEmpty([
    ...(person.type === 'LEGAL' ? organisationOf(read, postAddress) : individualOf(read, postAddress, expiryDate)),
    { title: t('Контакты'), rows: contacts },
  ])
}

/** The registries abroad show nothing else of him. */
export const latinGroup = (person: RegistrarPerson, isNormalized: boolean) =>
  withoutEmpty([{ title: t('Данные латиницей'), rows: latinRows(person, isNormalized) }])

/** What the zone asks for beside the registrant: where the server stands, what the domain is for. */
export function ownGroup(person: RegistrarPerson, specifications: FieldSpecification[]) {
  // Widened to `string[]`, since `includes` on the narrower type would not accept an arbitrary
  // field name.
  const names: string[] = Object.values(ExtraRegistrationField)
  const asked = specifications.filter(({ name }) => names.includes(name))
  // The rows keep the order of the specifications. If the zone asks for none of these fields,
  // there are no rows and the group drops out.
  const rows = asked.map((field) => row(labelOf(field), getPersonFieldValue(person, field.name)))
  return withoutEmpty([{ title: titleOf(asked, asked[0]?.group_title), rows }])
}

/**
 * Gives the value of a field by its name, and an empty string where the person has none.
 */
type Read = (name: string) => string

/**
 * The expiry date comes as an argument of its own because `read` knows only the fields of the
 * other set.
 */
const individualOf = (read: Read, address: Row[], expiryDate: string) =>
  individualGroups(
    {
      name: read(PersonField.LOCAL_NAME),
      birthday: read(PersonField.RUSSIAN_BIRTHDAY),
      taxpayerNumber: read(PersonField.RUSSIAN_TAXPAYER_NUMBER),
    },
    {
      kind: read(PersonField.RUSSIAN_ID_TYPE),
      number: read(PersonField.RUSSIAN_ID_NUMBER),
      issueDate: read(PersonField.RUSSIAN_ID_ISSUED_DATE),
      expiryDate,
      issuedBy: read(PersonField.RUSSIAN_ID_ISSUED_BY),
    },
    address,
  )

function organisationOf(read: Read, postAddress: Row[]) {
  const legalAddress = addressRows({
    country: countryName(read(LegalField.RUSSIAN_LEGAL_COUNTRY)),
    region: read(LegalField.RUSSIAN_LEGAL_STATE),
    city: read(LegalField.RUSSIAN_LEGAL_CITY),
    postalCode: read(LegalField.RUSSIAN_LEGAL_POSTAL_CODE),
    streetLine: read(LegalField.RUSSIAN_LEGAL_ADDRESS),
  })
  // The addresses are compared as text, labels included. Each run of dots and spaces becomes one
  // space, so "д. 9", "д.9" and "д 9" all turn into "д 9". This serves the comparison only; the
  // rows shown keep their spelling. If the texts are equal, the postal address is passed as
  // undefined and gets no group.
  const [legal, postal] = [legalAddress, postAddress].map((rows) => rows.join('|').replace(/[.\s]+/g, ' ')) // "д 9" is "д. 9"
  return organisationGroups(
    {
      name: read(LegalField.LOCAL_ORG),
      personName: read(LegalField.LOCAL_NAME),
      taxpayerNumber: read(LegalField.RUSSIAN_TAXPAYER_NUMBER),
      kpp: read(LegalField.RUSSIAN_KPP_NUMBER),
    },
    legalAddress,
    legal === postal ? undefined : postAddress,
  )
}
