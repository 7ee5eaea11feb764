/** A person as each of the back end's calls wants him. What is missing is sent as an empty text or list. */
import {
  DomainPersonAddressField,
  DomainPersonType,
  type DomainPerson,
  type PersonAddress,
  type PersonControl,
  type PersonPhone,
  type UpdatePersonsRequest,
  type ValidatePersonRequest,
} from '@/service-definitions/domainPersons'
import { PersonType, type FillReceiveOrderRequest } from '@/service-definitions/domainRegistrar.v1'
import { LegalField, PersonField } from '@/service-definitions/registrantFields'
import { DocumentType, type MakeChangeOrderRequest } from '@/service-definitions/vinta.v1'
import type { PersonForm } from './personForm'

/** The national registries take address and document as one text each. */
export interface TransferForm extends PersonForm {
  birthday?: string
  personLocation?: string
  idInfo?: string
  legalLocation?: string
}

/**
 * Works for either set because both use the same member names for different field names. On the
 * left stand the request's keys, on the right the form's fields.
 */
const internationalSources = (Field: typeof PersonField | typeof LegalField) => ({
  country: Field.COUNTRY,
  full_name: Field.LOCAL_NAME,
  international_full_name: Field.INTERNATIONAL_NAME,
  zipcode: Field.POSTAL_CODE,
  state: Field.LOCAL_STATE,
  international_state: Field.INTERNATIONAL_STATE,
  city: Field.LOCAL_CITY,
  international_city: Field.INTERNATIONAL_CITY,
  address: Field.LOCAL_ADDRESS,
  international_address: Field.INTERNATIONAL_ADDRESS,
  email: Field.SECURITY_EMAIL,
  phone: Field.SECURITY_VOICE,
})

/** Outside the national zones: which field fills which key of the transfer's request. */
export const INTERNATIONAL_TRANSFER_FIELDS = {
  PERSON: internationalSources(PersonField),
  LEGAL: {
    ...internationalSources(LegalField),
    company: LegalField.LOCAL_ORG,
    international_company: LegalField.INTERNATIONAL_ORG,
  },
}

/** `isStructured`: for a national zone. */
export function buildReceiveOrderPersonPayload(
  orderId: number,
  isPrivatePerson: boolean,
  form: TransferForm,
  isStructured: boolean,
): FillReceiveOrderRequest {
  // Common to all four outcomes. private_person comes from the caller and isn't derived from the
  // form's type.
  const order = { order_id: orderId, private_person: isPrivatePerson }
  const value = (name: string) => form.fields[name] ?? ''
  // Swaps each field name for its text and keeps the request's keys; a field that the form lacks
  // becomes ''.
  const read = <Key extends string>(sources: Record<Key, string>) =>
    Object.fromEntries(Object.entries<string>(sources).map(([key, name]) => [key, value(name)])) as Record<Key, string>

  // Each path adds exactly one of person, international_person, legal and international_legal, so
  // the order never carries two administrators.
  if (form.type === PersonType.PERSON) {
    if (!isStructured) return { ...order, international_person: read(INTERNATIONAL_TRANSFER_FIELDS.PERSON) }
    // These three lie beside `fields` in the form, not inside it, so value() can't reach them.
    const { birthday: birth_date = '', personLocation: location = '', idInfo: credential_data = '' } = form
    return { ...order, person: { full_name: value(PersonField.LOCAL_NAME), birth_date, location, credential_data } }
  }
  if (!isStructured) return { ...order, international_legal: read(INTERNATIONAL_TRANSFER_FIELDS.LEGAL) }
  const company = value(LegalField.LOCAL_ORG)
  const taxpayer_number = value(LegalField.RUSSIAN_TAXPAYER_NUMBER)
  return { ...order, legal: { full_company: company, location: form.legalLocation ?? '', taxpayer_number } }
}

/** These texts of a record, and no others. */
export const texts = <Name extends string>(
  record: Partial<Record<NoInfer<Name>, string>> | undefined,
  ...names: Name[]
) => Object.fromEntries(names.map((name) => [name, record?.[name] ?? ''])) as Record<Name, string>

/**
 * An absent address still gives an object with every address key, each holding ''.
 */
const toAddress = (address: PersonAddress | undefined) => texts(address, ...Object.values(DomainPersonAddressField))
const toPhone = (phone: PersonPhone | undefined) => texts(phone, 'country_code', 'number')
/**
 * The || also replaces an empty type, where ?? would let it through. The kind is kept apart from
 * the details because the two requests call it differently: type and document_type.
 */
const toDocument = ({ identity_document }: DomainPerson) => ({
  kind: identity_document?.type || DocumentType.RF_PASSPORT,
  details: texts(identity_document, 'series', 'number', 'issued_by', 'issue_id', 'issue_date', 'expiry_date'),
})
/**
 * Null or anything else that is no array becomes an empty list too.
 */
const toList = <Item>(list: Item[] | undefined) => (Array.isArray(list) ? list : [])

export function buildPersonValidationPayload({ person }: PersonControl, fqdn: string): ValidatePersonRequest {
  // The resolved type is used for the choice below and is also sent, so a record without a type
  // goes out as a natural person.
  const personType = person.person_type ?? DomainPersonType.PhysicalPerson
  const { kind, details } = toDocument(person)
  // Everything but a natural person takes the second branch, so a sole trader is validated by
  // company names, KPP and legal address. buildChangeOrderPayload divides the types differently.
  const identity =
    personType === DomainPersonType.PhysicalPerson
      ? {
          full_name: texts(person, 'last_name', 'first_name', 'middle_name'),
          international_name: texts(
            person,
            'international_last_name',
            'international_first_name',
            'international_middle_name',
          ),
          birthday: person.birthday ?? '',
          identity_document: { type: kind, ...details },
        }
      : {
          ...texts(person, 'company_name', 'international_company_name', 'kpp_number'),
          legal_address: toAddress(person.legal_address),
        }
  const values = {
    ...identity,
    ...texts(person, 'taxpayer_number', 'security_email'),
    emails: toList(person.emails),
    phones: toList(person.phones),
    sms_security_phone: toPhone(person.sms_security_phone),
    post_address: toAddress(person.post_address),
    international_post_address: toAddress(person.international_post_address),
  }
  return { fqdn, personType, values }
}

/** For a record in the structured form. A sole trader goes as a natural person. */
export function buildChangeOrderPayload({ person }: PersonControl, fqdn: string[]): MakeChangeOrderRequest {
  // The same data as in the validation request under other keys: phones go as phone,
  // security_email as administrative_email.
  const contacts = {
    post_address: toAddress(person.post_address),
    international_post_address: toAddress(person.international_post_address),
    phone: toList(person.phones),
    administrative_phone: toPhone(person.sms_security_phone),
    email: toList(person.emails),
    administrative_email: person.security_email ?? '',
  }
  // Only a legal entity is singled out; a sole trader and a record without a type go on to
  // physical_person.
  if (person.person_type === DomainPersonType.LegalEntity) {
    const legal_entity = {
      full_name: person.company_name ?? '',
      international_full_name: person.international_company_name ?? '',
      ...texts(person, 'taxpayer_number', 'kpp_number'),
      legal_address: toAddress(person.legal_address),
      contacts,
    }
    return { fqdn, legal_entity }
  }
  const { kind, details } = toDocument(person)
  // The international names lose their prefix here, since the nested object already tells them
  // apart.
  const physical_person = {
    person_name: texts(person, 'first_name', 'middle_name', 'last_name'),
    international_person_name: {
      first_name: person.international_first_name ?? '',
      middle_name: person.international_middle_name ?? '',
      last_name: person.international_last_name ?? '',
    },
    identity_document: { document_type: kind, ...details },
    ...texts(person, 'birthday', 'taxpayer_number'),
    contacts,
  }
  return { fqdn, physical_person }
}

/**
 * What counts when lists are compared. Phones are cut down to country code and number, so any
 * other property of an entry makes no difference.
 */
const contactLists = {
  emails: ({ emails }: DomainPerson) => toList(emails),
  phones: ({ phones }: DomainPerson) => toList(phones).map(toPhone),
}
export type ContactList = keyof typeof contactLists

/**
 * A list is sent when one of the records holds another. Where the records differ among themselves, `edited` must name
 * the lists that the customer has touched, or the untouched one overwrites everybody's.
 */
export function buildPersonContactsUpdatePayload(
  { person }: PersonControl,
  controls: PersonControl[],
  edited: ContactList[] = ['emails', 'phones'],
): UpdatePersonsRequest {
  // Comparing as JSON makes the order count: the same two emails swapped are a change.
  const textOf = (someone: DomainPerson, name: ContactList) => JSON.stringify(contactLists[name](someone))
  const changed = edited.filter((name) =>
    controls.some((control) => textOf(control.person, name) !== textOf(person, name)),
  )
  // The ids of all records are sent, also of those that already hold the new list, while a record
  // without an id is dropped. The lists go out whole, not in the shortened form used for
  // comparing.
  return {
    personIds: controls.flatMap((control) => control.person.id ?? []),
    personParameters: Object.fromEntries(changed.map((name) => [name, toList<unknown>(person[name])])),
  }
}
