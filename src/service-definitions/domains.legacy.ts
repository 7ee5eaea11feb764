/** The domains section of the older panel: what the registrar's own services don't offer. */
import { aboutMoney, asRead, confidential, defineService, panel, repeatable, type Empty } from './defineService'
import type { PersonControl, UpdatePersonsRequest, ValidatePersonRequest } from './domainPersons'
import type { RequestOptions } from './request'

/** The certificate of a domain or subdomain. */
export const SslStatus = {
  LeSet: 'le_set',
  LeWait: 'le_wait',
  /** A wildcard certificate of the free authority. */
  WleSet: 'wle_set',
  WleWait: 'wle_wait',
  SelfSignedSet: 'self_signed_set',
  /** Any other certificate. */
  Set: 'set',
  None: 'none',
} as const
export type SslStatus = Values<typeof SslStatus>

export const DomainDnsCheckError = {
  UnknownError: -1,
  MalwareError: 1,
  NotOurARecord: 2,
  Ipv6Error: 3,
  DelegateToZorunError: 8,
} as const
export type DomainDnsCheckError = Values<typeof DomainDnsCheckError>
export const SslCertificateOwnerType = { Physical: 'physical', Org: 'org' } as const
/** A paid certificate's dedicated address. */
export const SslIpOption = { DontUse: 'dontUse', New: 'new' } as const
/** What the registrar sells beside names. */
export const DomainServiceName = { Cert: 'cert', Voucher: 'voucher' } as const
/** 8 is not given out. */
export const DomainMoveOrderError = {
  ERROR_NO_ERROR: 0,
  ERROR_DOMAIN_NOT_FOUND: 1,
  ERROR_CUSTOMER_NOT_FOUND: 2,
  ERROR_DOMAIN_IN_BLOCKLIST: 3,
  ERROR_SAME_ORDER_EXISTS: 4,
  ERROR_CUSTOMER_INACTIVE: 5,
  ERROR_CANNOT_MOVE_TO_SELF: 6,
  ERROR_SITE_LIMIT_RECEIVER: 7,
  ERROR_DOMAIN_LIMIT_RECEIVER: 9,
  ERROR_DOMAIN_UNDEFINED: 10,
} as const
export const DomainPaymentMethod = { money: 1, bonus: 3, stripe: 4 } as const
/** Why a name was not added to the account. */
export const DomainLinkError = {
  LinkError: 1001,
  CantAdd: 1002,
  AlreadyAdded: 1003,
  DomainOnAnotherAccount: 1004,
  MainDomainOnAnotherAccount: 1005,
  CantAddWWW: 1006,
  SiteAmountError: 1007,
  DomainBlocked: 1008,
  IncorrectZone: 1009,
  TooLong: 1010,
  NotAvailableOnFreeAccount: 1011,
  ZoneIsNoLongerAvailable: 1012,
  HidePersonError: 1013,
  NumberLimit: 1014,
} as const
export type DomainLinkError = Values<typeof DomainLinkError>
/** The `error_code` of the four methods that send and check a code for a registrant's phone or e-mail. */
export const DomainVerificationError = {
  NotSent: 16002,
  SendLimit: 16003,
  DailySendLimit: 16004,
  NotChecked: 16011,
  WrongCode: 16012,
  CodeExpired: 16013,
  CheckLimit: 16014,
} as const
/** Why a transfer's registry check has no `result`; any other code: another registrar holds the domain. */
export const DomainWhoisError = { LookupFailed: 50, NotRegistered: 55 } as const
/** Where an added domain leads. */
export const DomainLinkType = {
  EXIST_SITE: 'site_id',
  EACH_NEW_SITE: 'each_new_site',
  SITE_PATH: 'site_path',
  A_RECORD: 'a_record',
  NONE: 'none',
} as const
export type DomainLinkType = Values<typeof DomainLinkType>
export const DomainRegisterOrderStage = {
  New: 'NEW',
  Payment: 'PAYMENT',
  Registration: 'REGISTRATION',
  Finish: 'FINISH',
  Cancel: 'CANCEL',
  Esia: 'ESIA',
  Move: 'MOVE',
} as const
export const DomainTransferStatus = {
  New: 'new',
  Delete: 'delete',
  Pending: 'pending',
  Error: 'error',
  Validation: 'validation',
} as const
export const DomainRenewAvailability = {
  Available: 'available',
  Unavailable: 'unavailable',
  Prohibited: 'prohibited',
} as const
/** As a domain's `registrar` names them. */
export const DomainRegistrar = {
  /** The provider itself. */
  Zorun: 'zorun',
  Directi: 'directi',
  R01: 'r01',
  Nicru: 'nicru',
  Dozuz: 'dozuz',
} as const

type Values<T> = T[keyof T]
type Flag = 0 | 1

export interface SubdomainRecord {
  id: number
  /** The labels below the domain: "www". */
  fqdn: string
  ssl_status?: SslStatus
}
export interface NameServer {
  name: string
  /** Of a server whose name lies below the domain itself. */
  ip?: string
}
export interface DomainRecord {
  /** None while a registration has not produced the domain. */
  id?: number | null
  /** In Unicode or in ASCII; the domain store evens that out. */
  fqdn: string
  tld_id?: number
  subdomains?: SubdomainRecord[]
  ssl_status?: SslStatus
  ns?: NameServer[]
  our_ns?: boolean
  /** Not 0: the name servers can be changed through the provider. */
  dozuz?: number
  registered?: boolean
  /** One of `DomainRegistrar`, or the code of an outside one. */
  registrar?: string
  whois_registrar?: string
  /** Registered through the provider. */
  is_our?: boolean
  /** The provider's own technical domain. */
  is_zorun?: boolean
  /** Renewed by itself. */
  auto_prod?: boolean
  date_register?: string
  /** "yyyy-MM-dd" */
  date_expire?: string
  transfer_status?: Values<typeof DomainTransferStatus>
  register_order_stage?: Values<typeof DomainRegisterOrderStage>
  register_order_status?: string
  renew_order_status?: string
  renew_esia_token?: string
  renew_availability?: { status?: Values<typeof DomainRenewAvailability>; period?: number }
  /** "not_active": the registration is not in force. */
  r_status?: string
  register_order_id?: number
  /** Why a registration order was annulled. */
  order_comment?: string
  /** There while the registration waits for its administrator to confirm who he is. */
  access_token?: string
  domain_blocked?: boolean
  /** One of its addresses is blocked. */
  has_blocked_url?: boolean
  is_client_hold?: boolean
  is_verified?: boolean
  inStopList?: boolean
}
export interface DomainMoveOrder {
  /** In ASCII. */
  domain: string
  params: {
    orderID: number
    /** "unconfirmed" until the receiver has answered. */
    stage: string
    from: string
    to: string
    withEmail?: boolean
    withSubdomains?: boolean
  }
}
export interface SslCertificateInfo {
  /** The certificate itself, as text. */
  certificate?: string
  /** The name that it was issued for. */
  cn?: string
  /** Further names. */
  extension?: string
  valid_from?: string
  valid_to?: string
}
export interface LetsEncryptReply {
  result?: 'success' | 'error'
  err_code?: DomainDnsCheckError
  /** The names that failed the check, and the address that their A records must hold. */
  domains?: { ip?: string; domains?: string[] }[]
}
export interface SslType {
  id: number
  /** As an order names it. */
  name: string
  visual_name: string
  /** The first is that of a year, in roubles. */
  prices?: { price?: number }[]
  /** A private person may order it. */
  physical?: boolean
}
export interface SetSslCertificateRequest {
  fqdn: string
  /** All three in PEM. */
  certificate: string
  private_key: string
  chain?: string
}
export interface BuySslCertificateRequest {
  person: Record<string, string>
  order: { fqdn: string; ip: string; subtype: string; type: string; buy_ip?: boolean }
}
export interface SslOrderReply {
  success?: boolean
  price?: number
  error?: { type?: string; code?: number; message?: string }
}
/** A site that a domain can be bound to. */
export interface DomainSite {
  id: number
  /** Its directory. */
  path: string
}
export interface PostPerson {
  id: number
  country?: string
  postcode?: string
  address_ru?: string
  fio_ru?: string
}
export interface VerificationCheck {
  verified?: boolean
  /** Digits of the code that was sent. */
  codeLength?: number
}

/** Reads travel as POST too: these leave the cached replies of all sections alone … */
const check = asRead.defaults
/** … as do changes that none of them shows: a code is sent or used up, a paper is ordered … */
const unseen = { invalidateCache: false }
/** … and these are themselves kept. */
const list = { clientCacheable: true, invalidateCache: false, backgroundInvalidateCache: true, share: true }

/** Passports, addresses and keys are kept nowhere. */
const secret = { ...check, ...confidential.defaults }

const method = <Q, A>(name: string, defaults?: RequestOptions) => panel<Q, A>('domains', name, defaults)

export class LegacyDomainsClient extends defineService('legacy.LegacyDomainsClient', {
  loadAddZones: method<Empty, { id: number; zone: string }[]>('get_zones', list),
  loadDomains: method<Empty, DomainRecord[]>('get_domains_list', list),
  /** `code`: see `DomainWhoisError`. */
  checkDomainTransferAvailable: method<
    { fqdn: string; tld_id?: number },
    { result?: 'success'; registrar?: string; code?: number }
  >('checkTransferAvailable', check),
  hiddenPersonVerifyCheck: method<{ fqdn: string }, VerificationCheck>('hidden_person_verify_check', unseen),
  hiddenPersonVerifyConfirm: method<{ fqdn: string; code: string }, object>('hidden_person_verify_confirm', unseen),
  isSimplifyTransfer: method<object, unknown>('is_simplify_transfer', check),
  /** `target`: the site's id, its directory or the server's address, by `linkType`. */
  addDomain: method<
    { list: string[]; linkType: DomainLinkType; target?: string | number | null },
    { result?: { fqdn: string }[]; errors?: Record<string, DomainLinkError> }
  >('bulk_add_domain'),
  /** `fqdn`: the name without its zone. */
  isRegisterAvailable: method<
    { fqdn: string; period: number; zone: string },
    {
      /** The registry can't be asked at present. */
      error?: unknown
      in_system?: boolean
      on_this_account?: boolean
      orderExists?: boolean
      inStopList?: boolean
      invalidIdn?: boolean
      is_registered?: boolean
      premium?: boolean
      reserved?: boolean
      is_delegation_required?: boolean
      pay_type?: Values<typeof DomainPaymentMethod>
    }
  >('is_available_to_register', check),
  setWildcardLE: method<{ domain: string; ip: string; onlySubdomains?: boolean }, LetsEncryptReply>(
    'set_letsencrypt_wildcard_ssl',
  ),
  getWhoisByFqdn: method<{ fqdn: [string] }, { registrar?: string }[]>('get_whois_by_fqdn', check),
  /** Of a domain or a subdomain. */
  deleteDomain: method<{ id: number }, { answer?: boolean }>('remove_domain'),
  setAutoRenew: method<{ id: number; status: Flag }, { status?: Flag }>('set_auto_renew', repeatable.defaults),
  createMoveOrder: method<
    { fullFqdn: string; custLogin: string; withSubdomain: Flag; withEmail: Flag },
    { error?: Values<typeof DomainMoveOrderError>; order?: { params: { orderID: number } } }
  >('create_move_order'),
  cancelMoveOrder: method<{ orderID: number }, object>('cancel_move_order'),
  getServicesPrice: method<
    { name: Values<typeof DomainServiceName> },
    Record<string, { id: number; registrar?: string; price?: number }>
  >('get_services_price', check),
  /** Recipients of paper documents. */
  getServicesPerson: method<Empty, PostPerson[]>('get_post_persons', secret),
  getMoveOrders: method<Empty, DomainMoveOrder[]>('get_move_orders', list),
  domainPersonVerifyCheck: method<{ phone: string }, VerificationCheck>('person_verify_check', unseen),
  domainPersonVerifyConfirm: method<{ phone: string; code: string }, object>('person_verify_confirm', unseen),
  acceptMoveOrder: method<{ orderID: number }, object>('accept_move_order'),
  getDomainSslCertificateInfo: method<{ domain_id: number }, SslCertificateInfo>('get_certificate_information', secret),
  loadPersonControls: method<Empty, PersonControl[]>('get_persons_list', secret),
  getPersonUpdateProhibitions: method<{ fqdnList: string[] }, Record<string, unknown>>(
    'get_person_update_prohibitions',
    check,
  ),
  getLeSubdomains: method<{ domain: string }, string[]>('get_letsencrypt_subdomains', list),
  /** "processing" while an order of the domain is being handled. */
  getLeStatus: method<{ domain: string }, { status?: string }>('get_letsencrypt_status', list),
  getDedicatedIpList: method<Empty, string[]>('get_dedicated_ip_list', list),
  getSiteList: method<Empty, { sites?: DomainSite[] }>('get_sites_list', list),
  getSslTypeList: method<Empty, Record<string, SslType>>('get_ssl_type_list', { ...list, ...aboutMoney.defaults }),
  getSslTypeFlipFormatted: method<object, unknown>('get_ssl_type_flip_formatted', list),
  /** Codes 2 and 3: the certificate or its chain; 4: the key. Type "balance": `price` is missing. */
  setSslCertificate: method<SetSslCertificateRequest, SslOrderReply>('set_ssl_cert'),
  /** Error types: "balance" (`price` is missing), "email_not_exists", "validation". */
  buySslCertificate: method<BuySslCertificateRequest, SslOrderReply>('buy_ssl_cert'),
  setLetsencryptSsl: method<{ domain: string; ip: string; subdomains: string[] }, LetsEncryptReply>(
    'set_letsencrypt_ssl',
  ),
  /** Error 11: not enough money. */
  createServiceOrder: method<
    {
      serviceId: number
      domainId: number
      /** Null for a new recipient. */
      personId: number | null
      attributes: { country: 'RU'; postcode: string; address_ru: string; fio_ru: string }
    },
    { id?: number; error?: { code: number } }
  >('create_service_order', unseen),
  /** The reply's keys name the checks that failed. */
  validatePersonControl: method<ValidatePersonRequest, { person_attributes?: Record<string, unknown> }>(
    'validate_person',
    check,
  ),
  updatePersonControl: method<
    UpdatePersonsRequest,
    { errors?: { type?: string; code?: number; message?: string | Record<string, unknown> }[] }
  >('update_persons_detail', repeatable.defaults),
  /** Answers with the state now in force. */
  forceHttps: method<{ fqdn: string; mode: boolean }, { mode?: boolean }>('force_https', repeatable.defaults),
}) {}
