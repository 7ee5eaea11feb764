/** Which fields an administrator has, group by group. The full form is drawn from these, and several administrators are compared by them. */
import { t } from '@/core/text/i18n'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { patternMask } from '@/uikit/fields/mask'
import { useValidators } from '@/uikit/fields/validators'
import { isLegalEntity } from '../../persons/administrators'
import {
  documentLooks,
  fieldLooks,
  personalTaxpayerNumber,
  type DescribedField,
  type FieldLook,
} from '../../persons/fields/personFields'
import { unlessEmpty, validatePersonTaxpayerNumber } from '../../persons/fields/rules'
import { getPassportMask } from '../../persons/passportMasks'
import * as olderRules from './olderRules'
import { DOCUMENT_NUMBER, readField } from './record'

interface FieldGroup {
  name: 'identity' | 'legal_address' | 'post_address' | 'contacts'
  title: string
  fields: DescribedField[]
}
type AddressGroup = 'legal_address' | 'post_address'

const { validateRequired } = useValidators()
const countryOf = (person: DomainPerson, group: AddressGroup = 'post_address') =>
  readField(person, `${group}.country_code`)
const named = (looks: Record<string, FieldLook>, prefix = '') =>
  Object.entries(looks).map(([name, look]): DescribedField => ({ ...look, name: prefix + name }))

const company = (country: string): Record<string, FieldLook> => ({
  company_name: fieldLooks.ORG(country),
  taxpayer_number: {
    ...fieldLooks.RUSSIAN_TAXPAYER_NUMBER(country),
    rules: [olderRules.validateAdministratorInn(country)],
  },
  kpp_number: fieldLooks.KPP_NUMBER(country),
})

function olderIndividual(country: string): Record<string, FieldLook> {
  const { mask, tip } = getPassportMask(country)
  return {
    full_name: {
      label: t('ФИО'),
      rules: [validateRequired, olderRules.validateAdministratorFullName(country)],
      autocomplete: 'none', // it would begin with the first name
    },
    'identity_document.identifier': {
      label: t('Серия и номер паспорта'),
      rules: [validateRequired, olderRules.validateAdministratorIdNumber(country)],
      mask: patternMask(mask),
      placeholder: tip,
      isShort: true,
    },
    'identity_document.issue_date': { ...fieldLooks.ID_ISSUED_DATE(), label: t('Дата выдачи паспорта') },
    'identity_document.issued_by': {
      label: t('Кем выдан паспорт'),
      rules: [olderRules.validateAdministratorIdIssuedBy(country)],
    },
    taxpayer_number: {
      ...personalTaxpayerNumber(country),
      rules: [unlessEmpty(validatePersonTaxpayerNumber(country))],
    },
    birthday: fieldLooks.BIRTHDAY(),
  }
}

function structuredIndividual(person: DomainPerson, isSoleTrader: boolean): Record<string, FieldLook> {
  const kind = readField(person, 'identity_document.type')
  return {
    last_name: fieldLooks.LAST_NAME(),
    first_name: fieldLooks.FIRST_NAME(),
    middle_name: fieldLooks.MIDDLE_NAME(),
    birthday: fieldLooks.BIRTHDAY(),
    'identity_document.type': fieldLooks.ID_TYPE(),
    [DOCUMENT_NUMBER]: documentLooks.ID_NUMBER(kind),
    'identity_document.issued_by': documentLooks.ID_ISSUED_BY(kind),
    'identity_document.issue_date': fieldLooks.ID_ISSUED_DATE(),
    'identity_document.issue_id': { label: t('Код подразделения'), rules: [], isShort: true },
    'identity_document.expiry_date': fieldLooks.ID_EXPIRY_DATE(),
    // It makes a person a sole trader, so nobody else is asked for it.
    ...(isSoleTrader && { taxpayer_number: personalTaxpayerNumber(countryOf(person)) }),
  }
}

const olderAddress = (): Record<string, FieldLook> => ({
  locality: fieldLooks.CITY(),
  area: { ...fieldLooks.LOCAL_STATE(), rules: [] },
  additional_info: { ...fieldLooks.LOCAL_ADDRESS(), label: t('Адрес') },
})
const structuredAddress = (): Record<string, FieldLook> => ({
  region: fieldLooks.REGION(),
  area: fieldLooks.AREA(),
  city: fieldLooks.CITY(),
  street: fieldLooks.STREET(),
  house: fieldLooks.HOUSE(),
  building: fieldLooks.BUILDING(),
  frame: fieldLooks.FRAME(),
  flat: fieldLooks.FLAT(),
  additional_info: { ...fieldLooks.ADDITIONAL_INFO(), isShort: false },
})

/** All that he may have: only the full form knows that a private person is no sole trader. */
export function describeAdministrator(person: DomainPerson, isStructured: boolean, isSoleTrader = true): FieldGroup[] {
  function address(name: AddressGroup, title: string): FieldGroup {
    const looks = {
      country_code: fieldLooks.COUNTRY(),
      postal_code: fieldLooks.POSTAL_CODE(countryOf(person, name)),
      ...(isStructured ? structuredAddress() : olderAddress()),
    }
    return { name, title, fields: named(looks, `${name}.`) }
  }
  const contacts: FieldGroup = {
    name: 'contacts',
    title: t('Контактные данные'),
    fields: named({
      'sms_security_phone.number': { ...fieldLooks.SECURITY_VOICE(), label: t('Административный телефон') },
      security_email: { ...fieldLooks.SECURITY_EMAIL(), label: t('Административный email') },
    }),
  }
  if (isLegalEntity(person))
    return [
      { name: 'identity', title: t('Данные о компании'), fields: named(company(countryOf(person))) },
      address('legal_address', t('Юридический адрес')),
      address('post_address', t('Почтовый адрес')),
      contacts,
    ]
  const identity = isStructured ? structuredIndividual(person, isSoleTrader) : olderIndividual(countryOf(person))
  return [
    { name: 'identity', title: t('Паспортные данные'), fields: named(identity) },
    address('post_address', t('Адрес')),
    contacts,
  ]
}
