/** Linked accounts and small changes of the account itself. */
import { defineService, del, get, post, put, repeatable, unrepeatable, type Empty, type Refusal } from './defineService'
import type { PlanType } from './service.v1'

/**
 * Every field is optional, the login included, though the login is what the calls on a linked
 * account need to address it.
 */
export interface MultiAccountRecord {
  customer_id?: number
  customer_login?: string
  /** The alias under which the account is shown. */
  name?: string
  country?: string
  service_type?: PlanType
  /** The main account of the group. */
  is_primary?: boolean
  plan_name?: string
  balance?: number
  promised_pay?: number
  is_deleted?: boolean
  is_blocked?: boolean
  /** Changed after the account was linked: access has to be confirmed again. */
  is_password_changed?: boolean
  billing_customer_id?: number
  is_registration_complete?: boolean
}

/**
 * Shared by linking an account and by confirming its changed password, as both check
 * `Credentials`; linking adds two codes of its own.
 */
export type LinkedAccountErrorCode =
  | 'INCORRECT_CREDENTIALS'
  | 'CREDENTIALS_INPUT_LIMIT'
  | 'INCORRECT_CODE'
  | 'CODE_SENT_LIMIT'
  | 'CODE_INPUT_LIMIT'
  | 'CODE_REQUIRED_EMAIL'
  | 'CODE_REQUIRED_SMS'
  | 'CODE_REQUIRED_TOTP'
interface AccountResponse<Code extends string> {
  account?: MultiAccountRecord
  error?: Refusal<Code>
}
interface Credentials {
  customer_login: string
  password: string
  /**
   * Left out at first; after a refusal such as "CODE_REQUIRED_TOTP" the same login and password
   * are sent again with it.
   */
  code?: string
}

/**
 * Linked accounts are addressed by `customer_login`, not by `customer_id`. After a password was
 * changed elsewhere, `updateChangedPassword` renews the link with the new credentials; it does not
 * set a password, as it takes just one.
 */
export class MultiaccountServiceHttpClient extends defineService(
  'zorun.customer.v1.multiaccount.MultiaccountServiceHttpClient',
  {
    getList: get<Empty, { account?: MultiAccountRecord[] }>('/v1/customer/multiaccount'),
    attachToGroup: post<
      Credentials & { name?: string },
      AccountResponse<LinkedAccountErrorCode | 'ACCOUNT_ALREADY_ADDED' | 'ACCOUNT_IN_BILLING_GROUP'>
    >('/v1/customer/multiaccount'),
    detachFromGroup: del<{ customer_login: string }, { success?: boolean; error?: Refusal<'INTERNAL_ERROR'> }>(
      '/v1/customer/multiaccount/{customer_login}',
    ),
    updateName: put<{ customer_login: string; name: string }, AccountResponse<'INTERNAL_ERROR'>>(
      '/v1/customer/multiaccount/{customer_login}/name',
    ),
    updateChangedPassword: put<Credentials, AccountResponse<LinkedAccountErrorCode>>(
      '/v1/customer/multiaccount/{customer_login}/password',
      unrepeatable,
    ),
  },
) {}

export class FreeDaysServiceHttpClient extends defineService('zorun.customer.v1.freedays.FreeDaysServiceHttpClient', {
  clear: post<Empty, object>('/v1/customer/free-days/clear', repeatable),
}) {}

/**
 * Unlike `clear` of the free days, this call carries no `repeatable` mark.
 */
export class LoggingServiceHttpClient extends defineService('zorun.customer.v1.logging.LoggingServiceHttpClient', {
  logVisit: post<Empty, object>('/v1/customer/logging/visit'),
}) {}

/**
 * `customerProtected.v1` exports a class of the same name that reads the customer's facts. A
 * module that needs both has to rename one on import.
 */
export class InfoServiceHttpClient extends defineService('zorun.customer.v1.info.InfoServiceHttpClient', {
  /** The contact e-mail can be set here only while there is none. */
  updateInfo: post<
    { email: string },
    { success?: boolean; error?: Refusal<'FIELD_UPDATE_PROHIBITED' | 'INVALID_VALUE'> }
  >('/v1/customer/info'),
}) {}
