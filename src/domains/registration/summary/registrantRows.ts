/** A saved registrant in words, for the last look before the order. */
import { t } from '@/core/text/i18n'
import type { FieldSpecification, RegistrarPerson } from '@/service-definitions/domainRegistrar.v1'
import {
  LegalField,
  NormalizedOrgField,
  NormalizedPersonField,
  PersonField,
} from '@/service-definitions/registrantFields'
import { findByCode } from '@/uikit/fields/countries'
import { ADDRESS_DETAILS, formatStreetLine } from '../../persons/fields/address'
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

const countryName = (code: string) => findByCode(code)?.name ?? code
const documentName = (kind: string) => identityDocumentKinds().find(({ value }) => value === kind)?.title ?? kind

/** The fields that the registrar wants confirmed, in its order. */
export function buildConfirmationFields(person: RegistrarPerson, specifications: FieldSpecification[]) {
  const fields = (person.field ?? []).flatMap(({ name, value }) => {
    const specification = specifications.find((known) => known.name === name)
    const weight = specification?.confirmation_weight ?? 0
    const isListed = specification && !specification.repeatable && value && (person.type === 'LEGAL' || weight > 0)
    return isListed ? { name, value, weight, label: specification.label ?? name, type: specification.field_type } : []
  })
  const country = fields.find(({ type }) => type === 'COUNTRY')
  return fields
    .filter((field) => field.type !== 'COUNTRY' || field === country)
    .sort((a, b) => a.weight - b.weight)
    .map(({ name, label, value, type }): Row => {
      if (type === 'COUNTRY') return [label, countryName(value)]
      return [label, name === NormalizedPersonField.ID_TYPE ? documentName(value) : toShownDate(value)]
    })
}

/** By the members' names. A person may be stored in either field set; the flat one is what the zone has just asked for. */
function readerOf(person: RegistrarPerson) {
  const sets: Partial<Record<string, string>>[] =
    person.type === 'LEGAL' ? [LegalField, NormalizedOrgField] : [PersonField, NormalizedPersonField]
  const values = new Map(person.field?.map(({ name, value }) => [name, value]))
  return (...members: string[]) =>
    sets.flatMap((set) => members.map((member) => values.get(set[member] ?? ''))).find(Boolean) ?? ''
}
type Read = ReturnType<typeof readerOf>

function addressOf(read: Read, isLegalAddress = false) {
  const part = (member: string) => read(isLegalAddress ? `LEGAL_${member}` : member)
  const flat = (legal: string, post: string) => read(isLegalAddress ? `RUSSIAN_LEGAL_${legal}` : post)
  const address = Object.fromEntries(ADDRESS_DETAILS.map((member) => [member, part(member)]))
  return addressRows({
    country: countryName(flat('COUNTRY', 'COUNTRY') || part('COUNTRY')),
    region: flat('STATE', 'LOCAL_STATE') || joined([part('REGION'), part('AREA')], ', '),
    city: flat('CITY', 'LOCAL_CITY') || part('CITY'),
    postalCode: flat('POSTAL_CODE', 'POSTAL_CODE') || part('POSTAL_CODE'),
    streetLine: flat('ADDRESS', 'LOCAL_ADDRESS') || joined([formatStreetLine(address), part('ADDITIONAL_INFO')], ', '),
  })
}

const taxpayerNumberOf = (read: Read) => read('RUSSIAN_TAXPAYER_NUMBER', 'TAXPAYER_NUMBER')

const individualOf = (read: Read) =>
  individualGroups(
    {
      name: read('LOCAL_NAME') || joined([read('LAST_NAME'), read('FIRST_NAME'), read('MIDDLE_NAME')]),
      birthday: read('RUSSIAN_BIRTHDAY', 'BIRTHDAY'),
      taxpayerNumber: taxpayerNumberOf(read),
    },
    {
      kind: documentName(read('RUSSIAN_ID_TYPE', 'ID_TYPE')),
      number: read('RUSSIAN_ID_NUMBER') || joined([read('ID_SERIES'), read('ID_NUMBER')]),
      issueDate: read('RUSSIAN_ID_ISSUED_DATE', 'ID_ISSUED_DATE'),
      expiryDate: read('ID_EXPIRY_DATE'),
      issuedBy: read('RUSSIAN_ID_ISSUED_BY', 'ID_ISSUED_BY'),
    },
    addressOf(read),
  )

function organisationOf(read: Read) {
  const [legal, post] = [addressOf(read, true), addressOf(read)]
  return organisationGroups(
    {
      name: read('LOCAL_ORG', 'ORG'),
      taxpayerNumber: taxpayerNumberOf(read),
      kpp: read('RUSSIAN_KPP_NUMBER', 'KPP_NUMBER'),
    },
    legal,
    legal.join('|') === post.join('|') ? undefined : post,
  )
}

export function registrantGroups(person: RegistrarPerson) {
  const read = readerOf(person)
  return withoutEmpty([
    ...(person.type === 'LEGAL' ? organisationOf(read) : individualOf(read)),
    {
      title: t('Контакты'),
      rows: [row(t('Телефон'), read('SECURITY_VOICE')), row(t('E-mail'), read('SECURITY_EMAIL'))],
    },
  ])
}
