/** The administrator of a domain as the older panel keeps him: one "person control" for each domain. */

/** Where the fields of a person control lie. */
export const DomainPersonField = {
  LastName: 'last_name',
  FirstName: 'first_name',
  MiddleName: 'middle_name',
  IdentityIssuedBy: 'identity_document.issued_by',
  IdentitySeries: 'identity_document.series',
  IdentityNumber: 'identity_document.number',
  IdentityIssueId: 'identity_document.issue_id',
  IdentityIssueDate: 'identity_document.issue_date',
  IdentityExpiryDate: 'identity_document.expiry_date',
  Birthday: 'birthday',
  TaxpayerNumber: 'taxpayer_number',
  CompanyName: 'company_name',
  KppNumber: 'kpp_number',
  SecurityPhoneNumber: 'sms_security_phone.number',
  SecurityEmail: 'security_email',
  Phones: 'phones',
  Emails: 'emails',
} as const
export const DomainPersonAddress = { PostAddress: 'post_address', LegalAddress: 'legal_address' } as const
export const DomainPersonAddressField = {
  CountryCode: 'country_code',
  Region: 'region',
  Area: 'area',
  City: 'city',
  Street: 'street',
  House: 'house',
  Building: 'building',
  Frame: 'frame',
  Flat: 'flat',
  AdditionalInfo: 'additional_info',
  PostalCode: 'postal_code',
} as const
export const DomainPersonType = {
  PhysicalPerson: 'PHYSICAL_PERSON',
  LegalEntity: 'LEGAL_ENTITY',
  SoleTrader: 'SOLE_TRADER',
} as const
export type DomainPersonType = (typeof DomainPersonType)[keyof typeof DomainPersonType]
export const DomainApprovalStatus = { None: 'none', Approved: 'approved', Applied: 'applied' } as const

export type PersonAddressPart = (typeof DomainPersonAddressField)[keyof typeof DomainPersonAddressField]
/** Records of the older form hold the city in `locality` and street, house and flat in `additional_info`. */
export type PersonAddress = Partial<Record<PersonAddressPart | 'locality' | 'country_name', string>>
export interface PersonPhone {
  country_code?: string
  number?: string
}
export interface PersonIdentityDocument {
  type?: string
  series?: string
  number?: string
  /** Series and number as one text, in records of the older form. */
  identifier?: string
  issued_by?: string
  /** The code of the issuing department. */
  issue_id?: string
  issue_date?: string
  expiry_date?: string
}
export interface DomainPerson {
  id?: number
  /** The same for one person across his domains; empty when he is hidden from this customer. */
  hash?: string
  person_type?: DomainPersonType
  last_name?: string
  first_name?: string
  middle_name?: string
  international_last_name?: string
  international_first_name?: string
  international_middle_name?: string
  /** The name as one text, in records of the older form. */
  full_name?: string
  international_name?: string
  birthday?: string
  identity_document?: PersonIdentityDocument
  company_name?: string
  international_company_name?: string
  person_contact?: { first_name?: string; surname?: string }
  international_person_contact?: { first_name?: string; surname?: string }
  kpp_number?: string
  taxpayer_number?: string
  security_email?: string
  sms_security_phone?: PersonPhone
  emails?: string[]
  phones?: PersonPhone[]
  post_address?: PersonAddress
  international_post_address?: PersonAddress
  legal_address?: PersonAddress
  /** 0: the registrar asks for the record in its structured form; absent where it keeps no such mark. */
  is_normalized?: 0 | 1
  /** The registrar's own structured reading of the record. */
  normalize_order?: { parsed_data?: Record<string, unknown> }
  is_locked?: boolean
  is_invalid?: boolean
  /** Through the state identity service. */
  is_esia_confirmed?: boolean
}
export interface PersonControl {
  /** The domain's. */
  id?: number
  fqdn: string
  person: DomainPerson
}

export interface ValidatePersonRequest {
  fqdn: string
  personType: DomainPersonType
  values: Record<string, unknown>
}
export interface UpdatePersonsRequest {
  personIds: number[]
  personParameters: Pick<DomainPerson, 'emails' | 'phones'>
}
