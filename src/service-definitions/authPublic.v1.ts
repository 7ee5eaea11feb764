import type { AuthenticationResponseJSON, PublicKeyCredentialRequestOptionsJSON } from '@simplewebauthn/browser'
import { defineService, post, type Empty, type Refusal } from './defineService'

export interface StartAuthenticationResponse {
  session_id: string
  request_options: PublicKeyCredentialRequestOptionsJSON
}
export interface FinishAuthenticationRequest {
  session_id: string
  authentication_response: AuthenticationResponseJSON
}
export interface FinishAuthenticationResponse {
  token?: string
  error?: Refusal<'INTERNAL_ERROR' | 'INCORRECT_PASSKEY' | 'IP_BLOCKED' | 'ACCOUNT_ON_MAINTENANCE' | 'ACCOUNT_DELETED'>
}

/** Sign-in with a passkey, before there is a session. */
export class PasskeyServiceHttpClient extends defineService('zorun.authPublic.v1.passkey.PasskeyServiceHttpClient', {
  startAuthentication: post<Empty, StartAuthenticationResponse>('/v1/auth/passkey/start'),
  finishAuthentication: post<FinishAuthenticationRequest, FinishAuthenticationResponse>('/v1/auth/passkey/finish'),
}) {}
