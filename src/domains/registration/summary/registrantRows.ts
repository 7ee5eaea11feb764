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

export type Row = [label: string, value: string]
export interface RowGroup {
  title?: string
  rows: Row[]
}

const countryName = (code: string) => findByCode(code)?.name ?? code
const documentName = (kind: string) => identityDocumentKinds().find(({ value }) => value === kind)?.title ?? kind
const joined = (parts: string[], separator = ' ') => parts.filter(Boolean).join(separator)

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

function addressRows(read: Read, isLegalAddress = false): Row[] {
  const part = (member: string) => read(isLegalAddress ? `LEGAL_${member}` : member)
  const flat = (legal: string, post: string) => read(isLegalAddress ? `RUSSIAN_LEGAL_${legal}` : post)
  const address = Object.fromEntries(ADDRESS_DETAILS.map((member) => [member, part(member)]))
  const street = [formatStreetLine(address), part('ADDITIONAL_INFO')]
  return [
    [t('Страна'), countryName(flat('COUNTRY', 'COUNTRY') || part('COUNTRY'))],
    [t('Регион'), flat('STATE', 'LOCAL_STATE') || joined([part('REGION'), part('AREA')], ', ')],
    [t('Город'), flat('CITY', 'LOCAL_CITY') || part('CITY')],
    [t('Почтовый индекс'), flat('POSTAL_CODE', 'POSTAL_CODE') || part('POSTAL_CODE')],
    [t('Адрес'), flat('ADDRESS', 'LOCAL_ADDRESS') || joined(street, ', ')],
  ]
}

const taxpayerRow = (read: Read): Row => [t('ИНН'), read('RUSSIAN_TAXPAYER_NUMBER', 'TAXPAYER_NUMBER')]

const personGroups = (read: Read): RowGroup[] => [
  { rows: [[t('ФИО'), read('LOCAL_NAME') || joined([read('LAST_NAME'), read('FIRST_NAME'), read('MIDDLE_NAME')])]] },
  {
    title: t('Документ'),
    rows: [
      [t('Тип документа'), documentName(read('RUSSIAN_ID_TYPE', 'ID_TYPE'))],
      [t('Серия и номер документа'), read('RUSSIAN_ID_NUMBER') || joined([read('ID_SERIES'), read('ID_NUMBER')])],
      [t('Дата выдачи документа'), toShownDate(read('RUSSIAN_ID_ISSUED_DATE', 'ID_ISSUED_DATE'))],
      [t('Дата окончания действия'), toShownDate(read('ID_EXPIRY_DATE'))],
      [t('Кем выдан'), read('RUSSIAN_ID_ISSUED_BY', 'ID_ISSUED_BY')],
      [t('Дата рождения'), toShownDate(read('RUSSIAN_BIRTHDAY', 'BIRTHDAY'))],
      taxpayerRow(read),
    ],
  },
  { title: t('Адрес'), rows: addressRows(read) },
]

function organisationGroups(read: Read): RowGroup[] {
  const [legal, post] = [addressRows(read, true), addressRows(read)]
  return [
    {
      rows: [
        [t('Название организации'), read('LOCAL_ORG', 'ORG')],
        taxpayerRow(read),
        [t('КПП'), read('RUSSIAN_KPP_NUMBER', 'KPP_NUMBER')],
      ],
    },
    { title: t('Юридический адрес'), rows: legal },
    { title: t('Почтовый адрес'), rows: legal.join('|') === post.join('|') ? [] : post },
  ]
}

/** What is empty is left out. */
export function registrantGroups(person: RegistrarPerson): RowGroup[] {
  const read = readerOf(person)
  const contacts: Row[] = [
    [t('Телефон'), read('SECURITY_VOICE')],
    [t('E-mail'), read('SECURITY_EMAIL')],
  ]
  return [
    ...(person.type === 'LEGAL' ? organisationGroups(read) : personGroups(read)),
    { title: t('Контакты'), rows: contacts },
  ]
    .map((group) => ({ ...group, rows: group.rows.filter(([, value]) => value) }))
    .filter(({ rows }) => rows.length)
}
