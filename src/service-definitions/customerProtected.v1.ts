/** The signed-in customer's own account: facts, profile, security, access, notices and preferences. */
import {
  confidential,
  defineService,
  del,
  get,
  names,
  post,
  put,
  unrepeatable,
  type Empty,
  type Refusal,
} from './defineService'

/** A change either succeeded or names its reason; `success` may carry a result. */
interface Outcome<Code extends string, Success = boolean | Empty> {
  /**
   * May be an object instead of `true`, so a test with `=== true` would take a successful change
   * for a failed one.
   */
  success?: Success
  /**
   * Optional like `success`, and the type ties neither to the other: a caller has to handle a
   * reply that has neither.
   */
  error?: Refusal<Code>
}

// info

export interface Balance {
  /** What may be spent: own money and a promised payment together. Amounts may come as texts. */
  effective_balance?: number | string
  /**
   * Convert before calculating. With 100 and a promised payment of 50 the effective balance is
   * 150, but the texts "100" and "50" joined by `+` give "10050".
   */
  balance?: number | string
  promised_payment?: number | string
}

/**
 * The customer's facts as they are read, for persons and organizations alike, so fields that do
 * not fit the kind of owner may be absent. Changes go through other clients in other shapes:
 * `full_name` here, for instance, but `cont_fio` in a profile update.
 */
export interface CustomerInfo {
  is_organization?: boolean
  is_individual_entrepreneur?: boolean
  is_logged_in_as_master?: boolean
  hosting_info?: { is_dedicated_server?: boolean; is_free_hosting?: boolean }
  full_name?: string
  email?: string
  extra_email?: string[]
  phone?: string
  icq?: string
  payout?: string
  company_name?: string
  taxpayer_number?: string
  kpp?: string
  ogrn?: string
  okved?: string
  legal_address?: string
  postal_address?: string
  organization_phone?: string
  billing_email?: string
  bank_name?: string
  bik?: string
  settlement_account?: string
  correspondent_account?: string
  receive_paper_invoices?: boolean
  contract_signatory?: { basis?: string; position?: string; full_name?: string }
  /**
   * The flag stands apart from the details, and each detail is optional too, so `has_passport`
   * does not promise that a number can be shown.
   */
  passport?: {
    has_passport?: boolean
    series?: string
    number?: string
    issue_date?: string
    issued_by?: string
    department_code?: string
  }
  birth_date?: string
  /**
   * These names differ from those of `NotificationPreferences` and cannot be sent back as they
   * are. `emergency_sms` has its own call, `setEmergencySms`, and `receive_news` goes out with the
   * organization's details.
   */
  notification?: {
    sms?: boolean
    sms_billing?: boolean
    sms_services?: boolean
    sms_account?: boolean
    emergency_sms?: boolean
    email_marketing?: boolean
    receive_news?: boolean
  }
}

/**
 * `getInfo` is marked `confidential`, as its reply holds passport and bank details; `getBalance`
 * brings amounts alone and goes without the mark.
 */
export class InfoServiceHttpClient extends defineService('zorun.customerProtected.v1.info.InfoServiceHttpClient', {
  getInfo: get<Empty, CustomerInfo>('/v1/customer-protected/info', confidential),
  getBalance: get<Empty, Balance>('/v1/customer-protected/info/balance'),
}) {}

// billingGroup

export interface BillingAccountRecord {
  /**
   * An id here may be a number in one record and a text in another. Bring both to one type before
   * comparing it with `cust_id`, since 42 === "42" is false.
   */
  billing_master?: number | string
  billing_master_login?: string
  current?: boolean
  cust_id?: number | string
  cust_login?: string
  plan_name?: string
  /** "free", "hosting", "vipHosting", "dedicated", "dedicatedWithoutAdmin", "vps", "parking", "bitrixHosting", "unknown" */
  plan_type?: string
}

export class BillingGroupServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.billingGroup.BillingGroupServiceHttpClient',
  {
    getBillingAccounts: get<Empty, { billing_account?: BillingAccountRecord[] }>(
      '/v1/customer-protected/billing-accounts',
    ),
  },
) {}

// notice

export class NoticeServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.notice.NoticeServiceHttpClient',
  {
    getIgnoredNotices: get<Empty, { notice_key?: string[] }>('/v1/customer-protected/notice/ignored'),
    setNoticeIgnoreStatus: put<{ notice_key: string; ignored: boolean }, object>(
      '/v1/customer-protected/notice/{notice_key}/ignored/status',
    ),
  },
) {}

// notification

export const BrowserNotificationMode = names('BROWSER_NOTIFICATION_MODE_UNSPECIFIED', 'ASK', 'DISABLED')
/**
 * The union of the keys of the constant above, so a mode added there becomes part of the type by
 * itself.
 */
export type BrowserNotificationMode = keyof typeof BrowserNotificationMode
export interface BrowserSettings {
  /**
   * Required, so a change of `sound` alone still has to send the current mode.
   */
  mode: BrowserNotificationMode
  sound?: boolean
}
/**
 * All five switches are required. To flip one, send the present values of the other four with it,
 * or they are overwritten with whatever was filled in.
 */
export interface NotificationPreferences {
  sms_enabled: boolean
  billing_sms_enabled: boolean
  services_sms_enabled: boolean
  account_sms_enabled: boolean
  marketing_enabled: boolean
}

/**
 * Preferences go out as a set, whereas emergency SMS is switched alone, because that can fail for
 * lack of funds or because the state is already the wanted one. `setBrowserSettings` returns the
 * settings in `success`, where the other changes here bring a plain outcome.
 */
export class NotificationServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.notification.NotificationServiceHttpClient',
  {
    addExtraEmail: post<{ email: string }, Outcome<'INVALID_EMAIL'>>('/v1/customer-protected/notification/extra-email'),
    removeExtraEmail: del<{ email: string }, object>('/v1/customer-protected/notification/extra-email/{email}'),
    updatePreferences: put<NotificationPreferences, Outcome<'CODE_UNSPECIFIED'>>(
      '/v1/customer-protected/notification/preferences',
    ),
    setEmergencySms: put<{ enabled: boolean }, Outcome<'ALREADY_ENABLED' | 'ALREADY_DISABLED' | 'INSUFFICIENT_FUNDS'>>(
      '/v1/customer-protected/notification/emergency-sms',
      unrepeatable,
    ),
    setBrowserSettings: put<BrowserSettings, Outcome<'INVALID_MODE', BrowserSettings>>(
      '/v1/customer-protected/notification/browser-settings',
    ),
  },
) {}

// serverAccess

export const ServiceType = names('SERVICE_TYPE_UNSPECIFIED', 'HOSTING', 'MAIL')
/**
 * Not the `ServiceType` of `cloudRecords`, which names cloud products: this one tells hosting from
 * mail. Mind which of the two an import brings in.
 */
export type ServiceType = keyof typeof ServiceType
export interface BlockedIpService {
  service_type?: ServiceType
  is_blocked?: boolean
  /**
   * Separate from `is_blocked`: a service can be blocked without the customer being allowed to
   * lift it, so an offer to unblock needs both flags, and `is_unblock_pending` tells that a
   * request is already under way.
   */
  is_unblock_allowed?: boolean
  is_unblock_pending?: boolean
}

/**
 * Neither request carries an address, so the caller cannot choose one; "INVALID_IP" may therefore
 * come back although no address was typed. `unblockIp` takes a list, so hosting and mail can be
 * unblocked in one call.
 */
export class ServerAccessServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.serverAccess.ServerAccessServiceHttpClient',
  {
    getBlockedIpInfo: get<Empty, { service?: BlockedIpService[] }>(
      '/v1/customer-protected/server-access/blocked-ip-info',
    ),
    unblockIp: put<{ service_type: ServiceType[] }, Outcome<'INVALID_IP' | 'CANNOT_UNBLOCK'>>(
      '/v1/customer-protected/server-access/unblock-ip',
      unrepeatable,
    ),
  },
) {}

// uiSettings

export interface UiSetting {
  name: string
  /**
   * A text whatever the setting means: the caller turns numbers, flags or objects into text and
   * back, and must expect a text that an earlier release of the panel wrote.
   */
  value: string
}

/**
 * A setting is identified by its name, which stands in the path of both the write and the removal.
 * `upsertSetting` serves new and existing names alike, so no read is needed first to tell them
 * apart.
 */
export class UiSettingsServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.uiSettings.UiSettingsServiceHttpClient',
  {
    listSettings: get<Empty, { setting?: UiSetting[] }>('/v1/customer-protected/ui-settings'),
    upsertSetting: put<UiSetting, { setting?: UiSetting }>('/v1/customer-protected/ui-settings/{name}'),
    deleteSetting: del<{ name: string }, object>('/v1/customer-protected/ui-settings/{name}'),
  },
) {}

// panelActivity

export interface ActivityEntry {
  /**
   * May be a number or a text, so turn it into a text before using it as a key.
   */
  id?: number | string
  date?: string
  ip?: string
  /** The section in which it happened. */
  page_key?: string
  type?: string
  /** Put into the description of the action by name. */
  vars?: Record<string, unknown>
}

/**
 * `getActivityPages` gives the keys of sections, and `getActivityLogs` takes a list of such keys
 * to choose entries. The log is marked `confidential`, as its entries hold addresses; the list of
 * sections is not.
 */
export class PanelActivityServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.panelActivity.PanelActivityServiceHttpClient',
  {
    getActivityLogs: get<{ page_key: string[] }, { entry?: ActivityEntry[] }>(
      '/v1/customer-protected/panel-activity',
      confidential,
    ),
    getActivityPages: get<Empty, { page_key?: string[] }>('/v1/customer-protected/panel-activity/pages'),
  },
) {}

// profile

export interface OrgDetails {
  bank_name: string
  postal_address: string
  /** For accounting. */
  email: string
  bik: string
  receive_paper_invoices: boolean
  receive_news: boolean
}
/**
 * Goes under `russian` in `updateOrgDetails`, while the plain `OrgDetails` goes under `ukrainian`.
 * The five fields added here have no place in the latter.
 */
export interface RussianOrgDetails extends OrgDetails {
  ogrn: string
  okved: string
  correspondent_account: string
  settlement_account: string
  organization_phone: string
}
/**
 * The part that a person and a legal owner have in common, so a form can fill it before the kind
 * of owner is known.
 */
interface OwnerContact {
  /** Surname, name and patronymic. */
  cont_fio: string
  cont_mail: string
}
/** "pp" is the passport, `pp_mil` who issued it. Dates are "dd.MM.yyyy" or empty. */
export type PersonProfile = OwnerContact & Record<'birth_date' | 'pp_date' | 'pp_mil' | 'pp_num' | 'pp_series', string>
export interface LegalProfile extends OwnerContact {
  company: string
  /**
   * The taxpayer number, which `CustomerInfo` calls `taxpayer_number`.
   */
  inn: string
  kpp: string
  org_phone: string
  /** The legal and the postal address. */
  ja_address: string
  pa_address: string
  bank_name: string
  bik: string
  /** The correspondent and the settlement account. */
  c_acc: string
  r_acc: string
}
/** Exactly one of the two owners. */
export interface UpdateProfileRequest {
  /**
   * Both owners are optional to the type, so it is up to the caller to fill one and leave the
   * other out.
   */
  person?: PersonProfile
  legal?: LegalProfile
  /**
   * From the reply of `sendVerificationCode`, and a text here even if it came as a number: 123 has
   * to be sent as "123".
   */
  code_id: string
  code_text: string
}
/** An id may arrive as text. */
interface SentCode {
  /**
   * Optional even in a successful reply. Without it there is nothing to send along with the typed
   * code, so check for it before asking the customer for the code.
   */
  code_id?: number | string
}

/**
 * A profile change takes three steps: `sendVerificationCode` returns a `code_id`, the customer
 * types the code, and `updateProfile` sends the pair with the new data. `checkVerificationCode`
 * can test the pair beforehand, but `updateProfile` still needs it and may still refuse it as
 * wrong or expired. `updateOrgDetails` takes no code.
 */
export class ProfileServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.profile.ProfileServiceHttpClient',
  {
    updateOrgDetails: put<{ russian?: RussianOrgDetails; ukrainian?: OrgDetails }, Outcome<'CODE_UNSPECIFIED'>>(
      '/v1/customer-protected/profile/org',
    ),
    updateProfile: put<UpdateProfileRequest, Outcome<'CANNOT_EDIT' | 'WRONG_CODE' | 'CODE_EXPIRED'>>(
      '/v1/customer-protected/profile',
      unrepeatable,
    ),
    sendVerificationCode: post<Empty, Outcome<'HOURLY_LIMIT_EXCEEDED' | 'DAILY_LIMIT_EXCEEDED', SentCode>>(
      '/v1/customer-protected/profile/verification-code',
    ),
    checkVerificationCode: post<
      { code_id: string; code_text: string },
      Outcome<'WRONG_CODE' | 'CODE_EXPIRED' | 'HOURLY_LIMIT_EXCEEDED' | 'DAILY_LIMIT_EXCEEDED'>
    >('/v1/customer-protected/profile/verification-code/check'),
  },
) {}

// phoneVerification

export class PhoneVerificationServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.phoneVerification.PhoneVerificationServiceHttpClient',
  {
    sendChangeVerificationCode: post<
      { new_phone: string },
      Outcome<
        | 'NO_CURRENT_PHONE'
        | 'RATE_LIMITED'
        | 'SAME_PHONE'
        | 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT'
        | 'FREE_HOSTING'
        | 'INVALID_PHONE'
      >
    >('/v1/customer-protected/phone-verification/change/verification-code'),
    confirmPhoneChange: put<
      { old_phone_code: string; new_phone_code: string },
      Outcome<'WRONG_CODE' | 'RATE_LIMITED' | 'NO_CURRENT_PHONE'>
    >('/v1/customer-protected/phone-verification/change/confirm', unrepeatable),
    sendCreateVerificationCode: post<
      { new_phone: string },
      Outcome<'PHONE_CHANGE_FORBIDDEN' | 'HOURLY_LIMIT_EXCEEDED' | 'DAILY_LIMIT_EXCEEDED' | 'INVALID_PHONE', SentCode>
    >('/v1/customer-protected/phone-verification/create/verification-code'),
    confirmCreatePhone: post<
      { new_phone: string; code_id: string; code_text: string },
      Outcome<'WRONG_CODE' | 'CODE_EXPIRED' | 'PHONE_ALREADY_ADDED' | 'INVALID_PHONE'>
    >('/v1/customer-protected/phone-verification/create/confirm'),
  },
) {}

// security

/** A photograph as the file store described it; numbers travel as decimal text. */
export interface RestorationAttachment {
  /**
   * The name and the time of the last change are required; what follows is optional, so an
   * attachment may lack its `id` or `hash`.
   */
  name: string
  last_modified: string
  id?: string
  hash?: string
  file_name?: string
  mime_type?: string
  /**
   * Convert it before comparing or adding: as texts, "9" is greater than "10".
   */
  size?: string
}
export interface LoginAttempt {
  date?: string
  ip_info?: string
  /**
   * Four values and possibly none, so anything other than "OK" is not yet a failure: an
   * unspecified or absent result says nothing about the attempt.
   */
  result?: 'RESULT_UNSPECIFIED' | 'OK' | 'FAIL' | 'FAIL_IP_LIST'
}

/**
 * Restoring access goes in order: `sendAccessRestorationCode` returns a `code_id`, then
 * `createAccessRestorationOrder` takes it with the typed code, the same new phone and the
 * photographs. `checkAccessRestorationOrder` tells beforehand whether an order exists, which would
 * otherwise surface as "ORDER_ALREADY_EXISTS" after the customer has done all the work.
 */
export class SecurityServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.security.SecurityServiceHttpClient',
  {
    changePassword: put<
      { old_password: string; new_password: string },
      Outcome<
        | 'WRONG_OLD_PASSWORD'
        | 'INVALID_PASSWORD_FORMAT'
        | 'SAME_AS_OLD_PASSWORD'
        | 'PASSWORD_ALREADY_USED'
        | 'RATE_LIMITED'
      >
    >('/v1/customer-protected/security/password', unrepeatable),
    sendAccessRestorationCode: post<
      { new_phone: string },
      Outcome<'PHONE_CHANGE_FORBIDDEN' | 'HOURLY_LIMIT_EXCEEDED' | 'DAILY_LIMIT_EXCEEDED' | 'INVALID_PHONE', SentCode>
    >('/v1/customer-protected/security/access-restoration/code'),
    createAccessRestorationOrder: post<
      { new_phone: string; code_id: string; code_text: string; attach: RestorationAttachment[] },
      Outcome<'WRONG_CODE' | 'CODE_EXPIRED' | 'ORDER_ALREADY_EXISTS' | 'INVALID_PHONE'>
    >('/v1/customer-protected/security/access-restoration-order'),
    checkAccessRestorationOrder: get<Empty, { exists?: boolean }>(
      '/v1/customer-protected/security/access-restoration-order',
    ),
    getLoginAttempts: get<Empty, { entry?: LoginAttempt[] }>(
      '/v1/customer-protected/security/login-attempt',
      confidential,
    ),
  },
) {}

// apiAccess

type MainAccountOnly = 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT'

/**
 * The two lists of methods are opposites. Of methods A, B and C, disabling A and enabling B and C
 * come to the same, yet an empty list opens everything in `setDisabledMethod` and closes
 * everything in `setEnabledMethod`. `changeApiPassword` takes the account's password beside the
 * new one for the API. `setState` answers with the state and has no `error` to look at.
 */
export class ApiAccessServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.apiAccess.ApiAccessServiceHttpClient',
  {
    changeApiPassword: put<
      { password: string; api_password: string },
      Outcome<'WRONG_PASSWORD' | 'INVALID_PASSWORD_FORMAT' | MainAccountOnly>
    >('/v1/customer-protected/api-access/password'),
    getState: get<Empty, { enabled?: boolean }>('/v1/customer-protected/api-access/state'),
    setState: put<{ enabled: boolean }, { enabled?: boolean }>('/v1/customer-protected/api-access/state'),
    /** Every method that is not named is open. */
    setDisabledMethod: put<{ disabled_method: string[] }, Outcome<MainAccountOnly>>(
      '/v1/customer-protected/api-access/disabled-method',
    ),
    /** Every method that is not named is closed. */
    setEnabledMethod: put<{ enabled_method: string[] }, Outcome<MainAccountOnly>>(
      '/v1/customer-protected/api-access/enabled-method',
    ),
  },
) {}

// ipAccess

export const AccessMode = names('ACCESS_MODE_UNSPECIFIED', 'ACCESS_MODE_BLOCK_LIST', 'ACCESS_MODE_ALLOW_LIST')
/**
 * These keys are what `setMode` sends and what `AccessPolicy` reports, so renaming one changes the
 * exchange with the server.
 */
export type AccessMode = keyof typeof AccessMode
export interface IpAccessEntry {
  ip: string
  date_created?: string
}
/**
 * Has room for both lists at once, so read `mode` to know which applies. The disabled API methods
 * are read here too, although they are changed through `ApiAccessServiceHttpClient`, which has no
 * call to read them.
 */
export interface AccessPolicy {
  mode?: AccessMode
  allowed_ip?: IpAccessEntry[]
  blocked_ip?: IpAccessEntry[]
  disabled_api_method?: string[]
}
/**
 * Serves both lists, so adding to one may be refused because the address is already in the other;
 * the code tells which list holds it.
 */
interface AddIpResponse {
  entry?: IpAccessEntry
  error?: Refusal<'INVALID_IP' | 'IP_ALREADY_IN_ALLOWED_LIST' | 'IP_ALREADY_IN_BLOCKED_LIST'>
}

/**
 * Adding sends the address in the body and returns the entry, while removal names the address
 * itself in the path, as entries have no id. The removals and `setMode` declare no `error` in
 * their replies, so there is no refusal code to read from them.
 */
export class IpAccessServiceHttpClient extends defineService(
  'zorun.customerProtected.v1.ipAccess.IpAccessServiceHttpClient',
  {
    getAccessPolicy: get<Empty, AccessPolicy>('/v1/customer-protected/ip-access/access-policy'),
    getAllowedIpList: get<Empty, { allowed_ip?: IpAccessEntry[] }>('/v1/customer-protected/ip-access/allowed-ip'),
    getBlockedIpList: get<Empty, { blocked_ip?: IpAccessEntry[] }>('/v1/customer-protected/ip-access/blocked-ip'),
    addAllowedIp: post<{ ip: string }, AddIpResponse>('/v1/customer-protected/ip-access/allowed-ip'),
    removeAllowedIp: del<{ ip: string }, object>('/v1/customer-protected/ip-access/allowed-ip/{ip}'),
    addBlockedIp: post<{ ip: string }, AddIpResponse>('/v1/customer-protected/ip-access/blocked-ip'),
    removeBlockedIp: del<{ ip: string }, object>('/v1/customer-protected/ip-access/blocked-ip/{ip}'),
    setMode: put<{ mode: AccessMode }, object>('/v1/customer-protected/ip-access/mode'),
  },
) {}
