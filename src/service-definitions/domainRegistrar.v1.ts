/** The provider's domain registrar: zones and prices, registrants, registration, renewal, transfer. Names travel in ASCII. */
import {
  aboutMoney,
  asRead,
  confidential,
  defineService,
  del,
  get,
  names,
  post,
  type Empty,
  type Refusal,
  repeatable,
} from './defineService'

type Values<T> = T[keyof T]

/** A price is asked for every time. */
const neverKept = { defaults: { clientCacheable: false } }

export const PayType = names('BALANCE', 'BONUS')
export interface PayTypeRecord {
  value: Values<typeof PayType>
}

// Zones

export const ZoneType = names('CCTLD', 'GTLD')
export const ZoneCurrency = names('RUR', 'USD', 'EUR')
/** For one year; `_idn`: of a name with letters beyond Latin. */
export interface ZonePrice {
  currency?: Values<typeof ZoneCurrency>
  price?: number
  price_idn?: number
  renew?: number
  renew_idn?: number
}
export interface Zone {
  /** In ASCII. */
  name: string
  type?: Values<typeof ZoneType>
  /** Takes names with letters beyond Latin. */
  is_idn?: boolean
  /** Years. */
  min_period?: number
  max_period?: number
  /** The registrant's data can be hidden. */
  private_person?: boolean
  is_private_person_required?: boolean
  transfer_available?: boolean
  zone_price?: ZonePrice[]
}

export class ZoneServiceHttpClient extends defineService('zorun.domainRegistrar.v1.zone.ZoneServiceHttpClient', {
  findOne: post<{ name: string }, { zone?: Zone }>('/v1/domainRegistrar/zone', asRead),
  findAll: post<Empty, { zone?: Zone[] }>('/v1/domainRegistrar/zone/all', {
    defaults: {
      ...aboutMoney.defaults,
      clientCacheable: true,
      invalidateCache: false,
      backgroundInvalidateCache: true,
    },
  }),
}) {}

// Name servers

export const UpdateNsErrorCode = names(
  '_',
  'INVALID_NS',
  'NS_EXPIRED_CANNOT_BE_SET',
  'NS_EXPIRED_CANNOT_BE_EDIT',
  'INVALID_NS_COUNT',
)
export interface NsServer {
  server: string
  ip?: string
}

export class NsServiceHttpClient extends defineService('zorun.domainRegistrar.v1.ns.NsServiceHttpClient', {
  updateNs: post<
    { fqdn: string; ns_server: NsServer[] },
    { ns_server?: NsServer[]; error?: Refusal<Values<typeof UpdateNsErrorCode>> }
  >('/v1/domainRegistrar/ns/{fqdn}'),
  getNs: get<{ fqdn: string }, { ns_server?: NsServer[] }>('/v1/domainRegistrar/ns/{fqdn}'),
}) {}

// Registrants

export const PersonType = names('PERSON', 'LEGAL')
export type PersonType = Values<typeof PersonType>
export const FieldType = names('STRING', 'EMAIL', 'PHONE', 'DATE', 'COUNTRY')
export type FieldType = Values<typeof FieldType>

/** The names stand in `registrantFields.ts`. */
export interface PersonFieldValue {
  name: string
  value: string
}
export interface RegistrarPerson {
  id: string
  type: PersonType
  field?: PersonFieldValue[]
}
export interface FieldSpecification {
  name: string
  label?: string
  /** The input's placeholder. */
  description?: string
  group_title?: string
  /** The place in the form; 0 or less: sent, but not shown. */
  weight?: number
  field_type?: FieldType
  /** May hold several values. */
  repeatable?: boolean
  /** Of a natural person only fields above 0 are listed for confirmation. */
  confirmation_weight?: number
}
export interface PersonRefusal {
  field_error?: { field_name: string; message?: string; hidden?: boolean }[]
}
export interface PersonReply {
  person?: RegistrarPerson
  error?: PersonRefusal
}
interface PersonData {
  type: PersonType
  field: PersonFieldValue[]
}

export class PersonServiceHttpClient extends defineService('zorun.domainRegistrar.v1.person.PersonServiceHttpClient', {
  getRequiredFields: post<{ type: PersonType; fqdn: string }, { field_specification?: FieldSpecification[] }>(
    '/v1/domainRegistrar/person/fields',
    asRead,
  ),
  findOne: get<{ id: string }, PersonReply>('/v1/domainRegistrar/person/{id}', confidential),
  findAll: get<Empty, { person?: RegistrarPerson[] }>('/v1/domainRegistrar/person', confidential),
  create: post<PersonData, PersonReply>('/v1/domainRegistrar/person'),
  validate: post<PersonData, { error?: PersonRefusal }>('/v1/domainRegistrar/person/validate', asRead),
  update: post<{ id: string; field: PersonFieldValue[] }, PersonReply>('/v1/domainRegistrar/person/{id}', repeatable),
  delete: del<{ id: string }, { success?: object }>('/v1/domainRegistrar/person/{id}'),
}) {}

// Registration

export const RegistrationOrderStatus = names('PENDING', 'CANCELED', 'REGISTERED')
export const VerificationOrderStatus = names('PENDING', 'SENT')
export const RegisterErrorCode = names(
  '_',
  'ALREADY_REGISTERED',
  'INVALID_PERIOD',
  'INVALID_PERSON',
  'INVALID_DOMAIN',
  'INVALID_SITE',
  'INSUFFICIENT_FUNDS',
  'INVALID_NS',
  'ORDER_EXISTS',
  'STOPLIST_DOMAIN',
  'ANOTHER_DOMAIN_OWNER',
  'PREMIUM_DOMAIN',
  'RESERVED_DOMAIN',
  'DOMAIN_CREATION',
  'SITE_OUT_OF_LIMIT',
  'MIN_NS_COUNT',
  'MAX_NS_COUNT',
  'INVALID_A_RECORD',
)
export const ResendVerificationErrorCode = names(
  '_',
  'ALREADY_SENDING',
  'ALREADY_VERIFIED',
  'OUT_OF_LIMIT',
  'VERIFICATION_NOT_REQUIRED',
)
export const CheckPremiumErrorCode = names('_', 'RESPONSE_FAILED')
export const CancelRegistrationErrorCode = names('_', 'ORDER_PROCESSED')

export interface RegisterRequest {
  fqdn: string
  /** Years. */
  period: number
  person_id?: string
  private_person: boolean
  /** An empty list: the domain is not delegated. */
  ns_server?: NsServer[]
  options?: {
    ssl?: boolean
    auto_renew?: boolean
    a_record?: string
    parameters?: { key: 'promoDomain' | 'contact_phone' | 'contact_email'; value: string }[]
    site?: { site_id?: number | string; new?: boolean }
  }
}
export interface RegistrationOrder {
  id?: number
  fqdn?: string
  status?: Values<typeof RegistrationOrderStatus>
  /** There when the administrator must confirm who he is through the state identity service. */
  token?: string
}
export interface PremiumInfo {
  premium?: boolean
  register_price?: number
  renew_price?: number
}

export class RegistrationServiceHttpClient extends defineService(
  'zorun.domainRegistrar.v1.registration.RegistrationServiceHttpClient',
  {
    register: post<RegisterRequest, { order?: RegistrationOrder; error?: Refusal<Values<typeof RegisterErrorCode>> }>(
      '/v1/domainRegistrar/register',
    ),
    countDomain: post<{ zone_name: string[] }, { count?: number }>('/v1/domainRegistrar/register/score', asRead),
    resendVerification: post<
      { fqdn: string },
      {
        order?: { status?: Values<typeof VerificationOrderStatus> }
        error?: Refusal<Values<typeof ResendVerificationErrorCode>>
      }
    >('/v1/domainRegistrar/domain/verification'),
    checkPremium: get<
      { fqdn: string },
      { success?: PremiumInfo; error?: Refusal<Values<typeof CheckPremiumErrorCode>> }
    >('/v1/domainRegistrar/register/{fqdn}/premium', neverKept),
    /** `id`: of the registration order. */
    cancel: post<{ id: string }, { success?: object; error?: Refusal<Values<typeof CancelRegistrationErrorCode>> }>(
      '/v1/domainRegistrar/register/{id}/cancel',
    ),
  },
) {}

// Renewal

export const RenewOrderStatus = names('PENDING', 'CANCELED', 'RENEWED')
export const RenewErrorCode = names(
  '_',
  'ORDER_EXISTS',
  'INVALID_DOMAIN',
  'INVALID_PERIOD',
  'INSUFFICIENT_FUNDS',
  'STOPLIST_DOMAIN',
  'INVALID_INTERVAL',
  'DOMAIN_RENEWED',
  'RENEW_PROHIBITED',
)
export const GetPriceError = names('_', 'INVALID_DOMAIN', 'INVALID_PERIOD')
export interface RenewOrder {
  id?: number
  status?: Values<typeof RenewOrderStatus>
  /** There when the administrator must confirm who he is through the state identity service. */
  token?: string
}

export class RenewServiceHttpClient extends defineService('zorun.domainRegistrar.v1.renew.RenewServiceHttpClient', {
  /** `period`: years, at least 1. */
  renew: post<
    { fqdn: string; period: number; pay_type: PayTypeRecord },
    { renew_order?: RenewOrder; error?: Refusal<Values<typeof RenewErrorCode>> }
  >('/v1/domainRegistrar/renew'),
  getPrice: get<{ fqdn: string; period: number }, { price?: number; error?: Values<typeof GetPriceError> }>(
    '/v1/domainRegistrar/renew/{fqdn}/price/{period}',
    neverKept,
  ),
}) {}

// Transfer from and to other registrars

export const ReceiveOrderStatus = names('PENDING', 'REJECTED', 'CONFIRMED')
/** The last one is the back end's own spelling. */
export const TransferOrderStatus = names('PENDING', 'WAIT_CONFIRMATION', 'CANCELED', 'TRANSFFERED')
export const CreateReceiveOrderErrorCode = names(
  '_',
  'INVALID_AUTH_CODE',
  'INVALID_DOMAIN',
  'ALREADY_TRANSFER',
  'INSUFFICIENT_FUNDS',
  'STOPLIST_DOMAIN',
  'ANOTHER_DOMAIN_OWNER',
  'PREMIUM_DOMAIN',
  'EXPIRES_IN_FEW_DAYS',
)
/** The message of `INVALID_PERSON` is a JSON object whose keys are the refused fields. */
export const FillReceiveOrderErrorCode = names(
  '_',
  'INVALID_PERSON',
  'ALREADY_TRANSFER',
  'INSUFFICIENT_FUNDS',
  'STOPLIST_DOMAIN',
  'ANOTHER_ORDER_OWNER',
  'INVALID_AUTH_CODE',
  'TRANSFER_PROHIBITED',
  'EXPIRES_IN_FEW_DAYS',
)
export const CancelTransferOrderErrorCode = names('_', 'CANCELATION_FAILED')
export const TransferCheckErrorCode = names(
  '_',
  'INTERNAL_ERROR',
  'DOMAIN_IN_STOPLIST',
  'ALIEN_DOMAIN',
  'ORDER_EXISTS',
  'INVALID_DOMAIN',
  'ALREADY_IN_ZORUN',
  'NOT_AVAILABLE_ZONE',
  'NOT_REGISTERED_DOMAIN',
  'RKN_BLOCKED_DOMAIN',
  'BLOCKED_DOMAIN',
)
export type TransferCheckErrorCode = Values<typeof TransferCheckErrorCode>

export interface ReceiveOrder {
  id: number
  fqdn: string
  status?: Values<typeof ReceiveOrderStatus>
}
export type InternationalPerson = Record<
  | 'country'
  | 'full_name'
  | 'international_full_name'
  | 'zipcode'
  | 'state'
  | 'international_state'
  | 'city'
  | 'international_city'
  | 'address'
  | 'international_address'
  | 'email'
  | 'phone',
  string
>
/** With one of the four administrators, or with `simplify: false` and none. */
export interface FillReceiveOrderRequest {
  order_id: number
  private_person: boolean
  simplify?: false
  person?: { full_name: string; birth_date: string; location: string; credential_data: string }
  international_person?: InternationalPerson
  legal?: { full_company: string; location: string; taxpayer_number: string }
  international_legal?: InternationalPerson & { company: string; international_company: string }
}
/** How the transfer can be paid. */
export interface TransferOffer {
  balance?: { price?: number }
  bonus?: { bonusCount?: number | string }
  free?: object
}

export class TransferServiceHttpClient extends defineService(
  'zorun.domainRegistrar.v1.transfer.TransferServiceHttpClient',
  {
    createReceiveOrder: post<
      { fqdn: string; auth_code: string; pay_type: PayTypeRecord },
      { order?: ReceiveOrder; error?: Refusal<Values<typeof CreateReceiveOrderErrorCode>> }
    >('/v1/domainRegistrar/domain/receive'),
    fillReceiveOrder: post<
      FillReceiveOrderRequest,
      { success?: object; error?: Refusal<Values<typeof FillReceiveOrderErrorCode>> }
    >('/v1/domainRegistrar/domain/receive/person'),
    cancelTransferOrder: post<
      { fqdn: string },
      {
        transfer_order?: { status?: Values<typeof TransferOrderStatus> }
        error?: Refusal<Values<typeof CancelTransferOrderErrorCode>>
      }
    >('/v1/domainRegistrar/domain/transfer/canceled'),
    check: post<{ fqdn: string }, { success?: TransferOffer; error?: Refusal<TransferCheckErrorCode> }>(
      '/v1/domainRegistrar/domain/transfer/check',
      asRead,
    ),
  },
) {}
