import { defineService, get, post, type Empty } from './defineService'

export type AuthErrorStatus =
  | 'INTERNAL_ERROR'
  | 'EMPTY_LOGIN'
  | 'EMPTY_PASSWORD'
  | 'INCORRECT_CREDENTIALS'
  | 'IP_BLOCKED'
  | 'CODE_REQUIRED'
  | 'INCORRECT_CODE'
  | 'CODE_SENT_LIMIT'
  | 'CODE_INPUT_LIMIT'
  | 'ACCOUNT_ON_MAINTANCE' // spelled so by the back end
  | 'ACCOUNT_DELETED'
  | 'CODE_REQUIRED_EMAIL'
  | 'CODE_REQUIRED_SMS'
  | 'EXPIRED_PASSWORD'
  | 'CODE_REQUIRED_TOTP'
  | 'INVALID_LOGIN_CHALLENGE'

export interface AuthRequest {
  login: string
  password: string
  /** Empty when none was asked for. */
  code: string
  saveMe: boolean
}
export interface AuthResponse {
  token?: string
  error?: AuthErrorStatus
  /** Where the confirmation code was sent. */
  code_destination?: string
}

export type SwitchUserErrorStatus =
  | 'INTERNAL_ERROR'
  | 'EMPTY_TARGET_LOGIN'
  | 'TARGET_FORBIDDEN'
  | 'TARGET_NOT_FOUND'
  | 'TARGET_PASSWORD_REQUIRED'
  | 'TARGET_CODE_REQUIRED'
  | 'TARGET_INCORRECT_CODE'
  | 'SENT_LIMIT_REACHED'
  | 'INPUT_LIMIT_REACHED'
  | 'TARGET_ON_MAINTENANCE'
  | 'TARGET_DELETED'
  | 'TOKEN_REVOKED'
  | 'CODE_REQUIRED_EMAIL'
  | 'CODE_REQUIRED_SMS'
  | 'IP_BLOCKED'
  | 'CODE_REQUIRED_TOTP'
  | 'INVALID_LOGIN_CHALLENGE'
  | 'OAUTH2_CONTEXT_REQUIRED'

export interface SwitchUserRequest {
  login: string
  password?: string
  code?: string
}
export interface SwitchUserResponse {
  token?: string
  error?: SwitchUserErrorStatus
}

export type RefreshTokenErrorStatus =
  | 'INTERNAL_ERROR'
  | 'PAYLOAD_CHANGED'
  | 'IP_BLOCKED'
  | 'ACCOUNT_ON_MAINTANCE'
  | 'ACCOUNT_DELETED'
  | 'TOKEN_REVOKED'

export interface RefreshTokenResponse {
  token?: string
  error?: RefreshTokenErrorStatus
}

export class AuthServiceHttpClient extends defineService('zorun.auth.v1.auth.AuthServiceHttpClient', {
  auth: post<AuthRequest, AuthResponse>('/v1/auth'),
  refreshToken: post<Empty, RefreshTokenResponse>('/v1/auth/refresh'),
  switchUser: post<SwitchUserRequest, SwitchUserResponse>('/v1/auth/switch'),
  logout: post<Empty, object>('/v1/auth/logout'),
}) {}

export class KeyServiceHttpClient extends defineService('zorun.auth.v1.key.KeyServiceHttpClient', {
  getKey: get<object, object>('/v1/auth/key', { defaults: { clientCacheable: false } }),
}) {}
