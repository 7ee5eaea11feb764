/*
 * Declares the calls that list the methods of two-factor login, switch them on and off, send codes
 * and fetch backup codes. For an authenticator app, `generateTotpConfig` comes first and its
 * secret goes back in `enableMethod`. Replies typed with `VerificationRefusal` can answer
 * "AUTH_VERIFICATION_REQUIRED", so their callers must be ready for that step before the action
 * goes through.
 */
import type { VerificationRefusal } from './authProtected.v1'
import { confidential, defineService, del, get, post, repeatable, type Empty, type Refusal } from './defineService'

export interface TwofaMethod {
  /** "sms", "email", "totp", "passkey" … */
  name: string
  available?: boolean
  enabled?: boolean
}

export interface GetMethodStatusResponse {
  available?: boolean
  /**
   * An array, as several reasons can hold at once.
   */
  reason?: (
    | 'REASON_UNSPECIFIED'
    | 'DESTINATION_VERIFICATION_REQUIRED'
    | 'INVALID_DESTINATION_FORMAT'
    | 'INVALID_DESTINATION_REGION'
    | 'UNAVAILABLE_ON_PLAN'
  )[]
}
export interface EnableMethodRequest {
  name: string
  /**
   * For the authenticator app: `secret` is the one from `generateTotpConfig`, `code` what the app
   * computed from it.
   */
  totp?: { code: string; secret: string }
}
export interface EnableMethodResponse {
  success?: boolean
  error?: VerificationRefusal<
    | 'AUTH_VERIFICATION_REQUIRED'
    | 'METHOD_NOT_AVAILABLE'
    | 'METHOD_ALREADY_ENABLED'
    | 'INVALID_CODE'
    | 'INVALID_TOTP_SECRET'
    | 'INSUFFICIENT_FUNDS'
    | 'INVALID_DESTINATION'
  >
}
export interface DisableMethodResponse {
  success?: boolean
  error?: VerificationRefusal<'AUTH_VERIFICATION_REQUIRED' | 'METHOD_NOT_ENABLED' | 'DISABLE_PROHIBITED'>
}
/**
 * The request names no method, so with several enabled it is refused with
 * "MULTIPLE_METHODS_ENABLED"; `disableMethod` then takes the name.
 */
export interface DisableCurrentMethodResponse {
  success?: boolean
  error?: VerificationRefusal<'AUTH_VERIFICATION_REQUIRED' | 'NO_METHODS_ENABLED' | 'MULTIPLE_METHODS_ENABLED'>
}
export interface SendCodeResponse {
  success?: boolean
  error?: Refusal<'SENDING_NOT_AVAILABLE' | 'METHOD_NOT_AVAILABLE' | 'RATE_LIMIT_EXCEEDED' | 'DELIVERY_FAILED'>
}
export interface GenerateTotpConfigResponse {
  /** `uri`: what the authenticator app reads from the QR code. */
  config?: { uri: string; secret: string }
  error?: VerificationRefusal<'AUTH_VERIFICATION_REQUIRED'>
}
export interface GetBackupCodesResponse {
  /**
   * Wrapped twice: the texts are `result.code.map((entry) => entry.code)`.
   */
  result?: { code?: { code: string }[] }
  error?: VerificationRefusal<'AUTH_VERIFICATION_REQUIRED' | 'CODES_NOT_ENABLED'>
}

/**
 * "current" stands in the path where `disableMethod` puts a name, so no method may be called that.
 */
export class ManageServiceHttpClient extends defineService('zorun.twofa.v1.manage.ManageServiceHttpClient', {
  getMethods: get<Empty, { method?: TwofaMethod[] }>('/v1/2fa/methods', confidential),
  getMethodStatus: get<{ name: string }, GetMethodStatusResponse>('/v1/2fa/methods/{name}/status', confidential),
  enableMethod: post<EnableMethodRequest, EnableMethodResponse>('/v1/2fa/methods/{name}', repeatable),
  disableCurrentMethod: del<Empty, DisableCurrentMethodResponse>('/v1/2fa/methods/current'),
  disableMethod: del<{ name: string }, DisableMethodResponse>('/v1/2fa/methods/{name}'),
  sendCode: post<{ name: string }, SendCodeResponse>('/v1/2fa/methods/{name}/send'),
  generateTotpConfig: get<Empty, GenerateTotpConfigResponse>('/v1/2fa/methods/totp/config', confidential),
  getBackupCodes: get<Empty, GetBackupCodesResponse>('/v1/2fa/backup-codes', confidential),
}) {}
