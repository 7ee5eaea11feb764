/** One administrator to read: all that is known of him, and the last look before a statement is made. */
import { t } from '@/core/text/i18n'
import { DomainPersonType, type DomainPerson, type PersonAddress } from '@/service-definitions/domainPersons'
import { findByCode } from '@/uikit/fields/countries'
import { isLegalEntity } from '../../persons/administrators'
import { formatStreetLine } from '../../persons/fields/address'
import { identityDocumentKinds, toShownDate } from '../../persons/fields/personFields'
import {
  addressRows,
  individualGroups,
  joined,
  organisationGroups,
  row,
  rowIfSet,
  withoutEmpty,
  type RowGroup,
} from '../../persons/rows/personRows'
import { filledContacts } from './contacts'
import { hasSeparatePostalAddress } from './record'

const phoneRow = (person: DomainPerson) => row(t('Административный телефон'), person.sms_security_phone?.number)
const emailRow = (person: DomainPerson) => row(t('Административный email'), person.security_email)
const contactPhoneRows = (person: DomainPerson) =>
  filledContacts(person).phones.map(({ number }) => row(t('Телефон для связи'), number))

// The structured record

function structuredAddress(address: PersonAddress = {}) {
  const { street: STREET, house: HOUSE, building: BUILDING, frame: FRAME, flat: FLAT } = address
  const ADDITIONAL_INFO = address.additional_info
  return addressRows({
    country: findByCode(address.country_code ?? '')?.name ?? t('Россия'),
    region: joined([address.region, address.area], ', '),
    city: address.city,
    postalCode: address.postal_code,
    // A village may have no streets, and its house belongs in the statement all the same.
    streetLine: formatStreetLine({ STREET, HOUSE, BUILDING, FRAME, FLAT, ADDITIONAL_INFO }),
  })
}

function structuredIdentity(person: DomainPerson) {
  const taxpayerNumber = person.taxpayer_number?.trim()
  const postAddress = structuredAddress(person.post_address)
  if (isLegalEntity(person))
    return organisationGroups(
      { name: person.company_name, taxpayerNumber, kpp: person.kpp_number },
      structuredAddress(person.legal_address),
      hasSeparatePostalAddress(person) ? postAddress : undefined,
    )
  const document = person.identity_document ?? {}
  return individualGroups(
    {
      name: joined([person.last_name, person.first_name, person.middle_name]) || person.full_name,
      birthday: person.birthday,
      taxpayerNumber: person.person_type === DomainPersonType.SoleTrader ? '' : taxpayerNumber,
    },
    {
      kind: identityDocumentKinds().find(({ value }) => value === document.type)?.title,
      number: joined([document.series, document.number]) || document.identifier,
      issueDate: document.issue_date,
      issueId: document.issue_id,
      expiryDate: document.expiry_date,
      issuedBy: document.issued_by,
    },
    postAddress,
  )
}

const structuredGroups = (person: DomainPerson, contactsTitle: string): RowGroup[] => [
  ...structuredIdentity(person),
  {
    title: contactsTitle,
    rows: [
      phoneRow(person),
      emailRow(person),
      ...contactPhoneRows(person),
      ...filledContacts(person).emails.map((email, index) =>
        row(index ? t('Дополнительный email') : t('Основной email'), email),
      ),
    ],
  },
]

// The older record

const olderCountry = (address: PersonAddress = {}) =>
  findByCode(address.country_code ?? '')?.name || address.country_name || t('Россия')
const taxpayerRow = (person: DomainPerson) => row(t('ИНН'), person.taxpayer_number)
const birthdayRow = (person: DomainPerson) => row(t('Дата рождения'), toShownDate(person.birthday))

const olderCompany = (person: DomainPerson) => [
  row(t('Название организации'), person.company_name),
  taxpayerRow(person),
  row(t('КПП'), person.kpp_number),
]
const olderPassport = ({ full_name, identity_document: document = {} }: DomainPerson) => [
  row(t('ФИО'), full_name),
  row(t('Серия и номер паспорта'), document.identifier),
  row(t('Дата выдачи паспорта'), toShownDate(document.issue_date)),
  row(t('Кем выдан паспорт'), document.issued_by),
]
const olderContacts = (person: DomainPerson) => [
  phoneRow(person),
  ...contactPhoneRows(person),
  emailRow(person),
  row(t('Emails'), filledContacts(person).emails.join('\n')),
]

function olderData(person: DomainPerson): RowGroup[] {
  const { post_address: address = {} } = person
  const identity = isLegalEntity(person)
    ? olderCompany(person)
    : [...olderPassport(person), taxpayerRow(person), birthdayRow(person)]
  return [
    { rows: [...identity, row(t('Страна'), olderCountry(address))] },
    {
      title: t('Контактные данные'),
      rows: [
        row(t('Почтовый индекс'), address.postal_code),
        row(t('Город'), address.locality),
        row(t('Область / край / штат'), address.area),
        row(t('Адрес'), address.additional_info),
        ...olderContacts(person),
      ],
    },
  ]
}

function olderCheck(person: DomainPerson): RowGroup[] {
  const { post_address: address = {}, legal_address: legal = {} } = person
  const postal = [
    row(t('Страна'), olderCountry(address)),
    row(t('Почтовый индекс'), address.postal_code),
    ...rowIfSet(t('Область / край / штат'), address.area),
    row(t('Город'), address.locality),
    row(t('Адрес'), address.additional_info),
  ]
  const registered = [
    row(t('Страна организации'), olderCountry(legal)),
    row(t('Индекс организации'), legal.postal_code),
    row(t('Город организации'), legal.locality),
    row(t('Адрес организации'), legal.additional_info),
  ]
  const blocks = isLegalEntity(person)
    ? [olderCompany(person), postal, registered]
    : [[...olderPassport(person), ...rowIfSet(t('ИНН'), person.taxpayer_number), birthdayRow(person)], postal]
  return [...blocks, olderContacts(person)].map((rows) => ({ rows }))
}

export const dataGroups = (person: DomainPerson, isStructured: boolean) =>
  isStructured ? structuredGroups(person, t('Контактные данные')) : olderData(person)

/** What the registry gets beside it, made from the rest. */
function latinGroup(person: DomainPerson): RowGroup {
  const { region, area, city, locality, street, house, building, frame, flat, additional_info } =
    person.international_post_address ?? {}
  const { international_last_name, international_first_name, international_middle_name, international_name } = person
  const name = joined([international_last_name, international_first_name, international_middle_name])
  return {
    title: t('Данные латиницей'),
    rows: [
      isLegalEntity(person)
        ? row(t('Название организации'), person.international_company_name)
        : row(t('ФИО'), name || international_name),
      row(
        t('Адрес'),
        joined([region, area, city || locality, street, house, building, frame, flat, additional_info], ', '),
      ),
    ],
  }
}

export const checkGroups = (person: DomainPerson, isStructured: boolean) => [
  ...(isStructured ? structuredGroups(person, t('Контакты')) : olderCheck(person)),
  ...withoutEmpty([latinGroup(person)]),
]
