/** The older record as the registrar's check and the change order want it. What is missing is sent empty. */
import {
  DomainPersonType,
  type DomainPerson,
  type PersonAddress,
  type PersonControl,
  type ValidatePersonRequest,
} from '@/service-definitions/domainPersons'
import type { MakeChangeOrderRequest } from '@/service-definitions/vinta.v1'
import { isLegalEntity } from '../../persons/administrators'
import { texts } from '../../persons/payloads'

/** The country's name by its code: the stored name may be missing or wrong. */
const countryIn = (language: string, code = '') =>
  new Intl.DisplayNames(language, { type: 'region' }).of(code || 'RU') ?? code

const toAddress = (address: PersonAddress | undefined) => ({
  country_code: address?.country_code || 'RU',
  country_name: countryIn('ru', address?.country_code),
  ...texts(address, 'postal_code', 'locality', 'area', 'additional_info'),
})

function sharedParts(person: DomainPerson) {
  const post_address = toAddress(person.post_address)
  const latin = person.international_post_address
  const document = person.identity_document
  return {
    addresses: {
      post_address,
      international_post_address: {
        ...texts(post_address, 'country_code', 'postal_code'),
        country_name: countryIn('en', post_address.country_code),
        ...texts(latin, 'locality', 'area', 'additional_info'),
      },
    },
    phone: {
      country_code: person.sms_security_phone?.country_code || 'RU',
      number: person.sms_security_phone?.number ?? '',
    },
    document: { type: document?.type || 'passport', ...texts(document, 'identifier', 'issue_date') },
    issuer: document?.issued_by ?? '',
  }
}

export function buildOlderValidationPayload({ person }: PersonControl, fqdn: string): ValidatePersonRequest {
  const { addresses, phone, document, issuer } = sharedParts(person)
  const identity = isLegalEntity(person)
    ? {
        ...texts(person, 'company_name', 'international_company_name', 'kpp_number'),
        international_person_contact: texts(person.person_contact, 'first_name', 'surname'),
        legal_address: toAddress(person.legal_address),
      }
    : {
        ...texts(person, 'full_name', 'international_name', 'birthday'),
        identity_document: { ...document, issued_by: issuer },
      }
  const values = {
    ...identity,
    ...texts(person, 'taxpayer_number', 'security_email'),
    emails: person.emails ?? [],
    phones: person.phones ?? [],
    sms_security_phone: phone,
    ...addresses,
  }
  return { fqdn, personType: person.person_type ?? DomainPersonType.PhysicalPerson, values }
}

export function buildOlderChangeOrderPayload({ person }: PersonControl, fqdn: string[]): MakeChangeOrderRequest {
  const { addresses, phone, document, issuer } = sharedParts(person)
  const country = addresses.post_address.country_code
  const common = {
    resident_country_code: country,
    taxpayer_number: person.taxpayer_number ?? '',
    contacts: {
      administrative_email: person.security_email ?? '',
      administrative_phone: isLegalEntity(person) ? { ...phone, country_code: country } : phone,
      email: person.emails ?? [],
      phone: person.phones ?? [],
      ...addresses,
    },
  }
  if (isLegalEntity(person)) {
    const legal_entity = {
      ...common,
      full_name: person.company_name ?? '',
      international_full_name: person.international_company_name ?? '',
      kpp_number: person.kpp_number ?? '',
      legal_address: toAddress(person.legal_address),
    }
    return { fqdn, legal_entity }
  }
  const physical_person = {
    ...common,
    ...texts(person, 'birthday', 'full_name'),
    international_full_name: person.international_name ?? '',
    identity_document: { ...document, additional_info: issuer },
  }
  return { fqdn, physical_person }
}
