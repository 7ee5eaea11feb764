import type {
  AuthenticationResponseJSON,
  PublicKeyCredentialCreationOptionsJSON,
  PublicKeyCredentialRequestOptionsJSON,
  RegistrationResponseJSON,
} from '@simplewebauthn/browser'
import {
  confidential,
  defineService,
  del,
  get,
  post,
  put,
  unrepeatable,
  type Empty,
  type Refusal,
} from './defineService'

export interface Passkey {
  id: string
  name?: string
  comment?: string
  created_at?: string
}

/** A change that needs the customer to prove who he is first: by one of the named methods. */
export interface VerificationRefusal<Code extends string> extends Refusal<Code> {
  auth_verification_required_name?: { name?: string[] }
}

export interface StartRegistrationResponse {
  session_id: string
  creation_options: PublicKeyCredentialCreationOptionsJSON
}
export interface FinishRegistrationRequest {
  session_id: string
  registration_response: RegistrationResponseJSON
  /** Names the device on which the key was made. */
  app_name?: string
}
export interface FinishRegistrationResponse {
  passkey?: Passkey
  error?: Refusal<'INTERNAL_ERROR' | 'INCORRECT_PASSKEY' | 'TOO_MANY_PASSKEYS'>
}
export interface StartAuthenticationVerificationResponse {
  session_id: string
  request_options: PublicKeyCredentialRequestOptionsJSON
}
export interface FinishAuthenticationVerificationRequest {
  session_id: string
  authentication_response: AuthenticationResponseJSON
}
export interface FinishAuthenticationVerificationResponse {
  success?: boolean
  error?: Refusal<'INTERNAL_ERROR' | 'INCORRECT_PASSKEY'>
}
export interface DeletePasskeyResponse {
  success?: boolean
  error?: VerificationRefusal<'INTERNAL_ERROR' | 'AUTH_VERIFICATION_REQUIRED'>
}
export interface UpdatePasskeyCommentResponse {
  passkey?: Passkey
  error?: Refusal<'INTERNAL_ERROR' | 'COMMENT_TOO_LONG'>
}

export class PasskeyServiceHttpClient extends defineService('zorun.authProtected.v1.passkey.PasskeyServiceHttpClient', {
  startRegistration: post<Empty, StartRegistrationResponse>('/v1/auth/passkey/registration/start'),
  finishRegistration: post<FinishRegistrationRequest, FinishRegistrationResponse>(
    '/v1/auth/passkey/registration/finish',
  ),
  startAuthenticationVerification: post<Empty, StartAuthenticationVerificationResponse>(
    '/v1/auth/passkey/verification/start',
  ),
  finishAuthenticationVerification: post<
    FinishAuthenticationVerificationRequest,
    FinishAuthenticationVerificationResponse
  >('/v1/auth/passkey/verification/finish'),
  listPasskeys: get<Empty, { passkey?: Passkey[] }>('/v1/auth/passkey', confidential),
  deletePasskey: del<{ id: string }, DeletePasskeyResponse>('/v1/auth/passkey/{id}', unrepeatable),
  updatePasskeyComment: put<{ id: string; comment: string }, UpdatePasskeyCommentResponse>(
    '/v1/auth/passkey/{id}/comment',
  ),
}) {}

export interface VerifyAuthentificationRequest {
  /** "password", or the name of a second-factor method. */
  method: string
  password?: string
  code?: string
}
export interface VerifyAuthentificationResponse {
  error?: Refusal<'INTERNAL_ERROR' | 'VERIFICATION_DATA_INVALID' | 'RATE_LIMIT_EXCEEDED' | 'VERIFICATION_NOT_ALLOWED'>
}

export class VerificationServiceHttpClient extends defineService(
  'zorun.authProtected.v1.verification.VerificationServiceHttpClient',
  {
    verifyAuthentification: post<VerifyAuthentificationRequest, VerifyAuthentificationResponse>(
      '/v1/auth/verification',
    ),
  },
) {}
