/** The state's identity service, by which owners of domains confirm who they are. An operation is known by its token. */
import { defineService, get, post, type Refusal } from './defineService'

export interface IdentityAddress {
  country_code?: string
  postal_code?: string
  address_str?: string
  house?: string
  building?: string
  frame?: string
  flat?: string
}
export interface UserInfo {
  fio?: string
  /** "yyyy-MM-dd", like the day of issue. */
  birthday?: string
  inn?: string
  email?: string
  phone?: { number?: string }
  address?: IdentityAddress
  identity_document?: {
    type?: '_' | 'RU_PASSPORT' | 'FOREIGN_DOCUMENT' | 'INTERNATIONAL_PASSPORT'
    series?: string
    number?: string
    issued_by?: string
    issue_id?: string
    issue_date?: string
  }
  /** Series and number as one text. */
  document?: string
}
export interface OrgInfo {
  name?: string
  inn?: string
  kpp?: string
  /** BUSINESS is a sole trader. */
  type?: '_' | 'BUSINESS' | 'LEGAL' | 'AGENCY'
  legal_address?: IdentityAddress
  phone?: { number?: string }
  email?: string
  /** In the portal's list: the sign-in on behalf of this organisation. */
  esia_url?: string
  state?: string
}
export interface IdentityInfo {
  /** The administrator as the registrar holds him: a person or an organisation. */
  user_info?: UserInfo
  org_info?: OrgInfo
  /** Who has signed in at the portal, and for whom he may act. */
  registry_user_info?: UserInfo & { orgs?: OrgInfo[] }
  not_matched_fields?: string[]
}

export interface GetResponse {
  status?: '_' | 'NEW' | 'FETCHING' | 'MATCHED' | 'NOT_MATCHED' | 'FAILED' | 'REVOKED' | 'FETCHED' | 'APPROVED'
  operation_name?: string
  success?: {
    /** Of the sign-in that is in force. */
    state?: string
    esia_url?: string
    logout_url?: string
    /** The domains concerned. */
    owners?: { entity?: string }[]
    parameter?: { key?: string; value?: string }[]
    info?: IdentityInfo
  }
  error?: Refusal<'_' | 'ACCESS_REVOKED' | 'RATE_LIMITED' | 'INVALID_STATE' | 'UNVERIFIED_ACCOUNT'>
}

export class OperationServiceHttpClient extends defineService(
  'zorun.esiaProtected.operation.OperationServiceHttpClient',
  {
    /** With the portal's `code` and `state` the back end begins to collect the data. */
    get: get<{ access_token: string; code?: string; state?: string }, GetResponse>('/v1/esia/{access_token}', {
      defaults: { clientCacheable: false, backgroundInvalidateCache: false },
    }),
    confirm: post<{ access_token: string }, { success?: object; error?: Refusal<'_'> }>(
      '/v1/esia/{access_token}/confirmation',
    ),
    /** A fresh sign-out and sign-in for the same operation. */
    relogin: post<
      { access_token: string },
      {
        success?: { login_url?: string; login_state?: string; logout_url?: string; logout_state?: string }
        error?: Refusal<'_' | 'RATE_LIMITED'>
      }
    >('/v1/esia/{access_token}/relogin', { defaults: { invalidateCache: false } }),
  },
) {}
