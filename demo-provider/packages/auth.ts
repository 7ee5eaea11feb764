/*
 * Signs customers in and out, renews their tokens and switches between linked accounts. Signing in
 * checks the address, the number of wrong attempts, the password, the state of the account and the
 * second factor, and issues a token only after all of them. An expired password takes more than
 * one call: the first notes the time, and a later one brings the new password. Switching asks for
 * a password and code only when the linked account is marked as having a changed password. Both
 * ways share secondFactorRefusal.
 */
import type { AuthErrorStatus, SwitchUserErrorStatus } from '@/service-definitions/auth.v1'
import { AuthServiceHttpClient, KeyServiceHttpClient } from '@/service-definitions/auth.v1'
import {
  access,
  changePassword,
  destinationOf,
  isPassword,
  noteAttempt,
  sendFactorCode,
  takeFactorCode,
  tooManyWrongPasswords,
  type SecondFactor,
} from '../account/access'
import { refusesAddress } from '../account/ipAccess'
import { implementOpen, type Call } from '../server/implement'
import { groupOf } from '../account/linked'
import { issueToken, replaceToken, revokeToken, sessionOf } from '../server/sessions'
import { worldOf, worldState, type World } from '../server/world'

const codeRequired = { sms: 'CODE_REQUIRED_SMS', email: 'CODE_REQUIRED_EMAIL', totp: 'CODE_REQUIRED_TOTP' } as const

/** What still stands between a right password and the account; nothing when the code is right or none is needed. */
function secondFactorRefusal(world: World, factor: SecondFactor, code: string | undefined, call: Call) {
  const refuse = (error: AuthErrorStatus, code_destination?: string) => ({ error, code_destination })
  // A call without a code is the request for one: it is sent, and the answer says which kind is
  // expected and where it went. The client then repeats the call with the code.
  if (!code) {
    const destination = destinationOf(world, factor)
    // Only totp can do without a destination.
    if (!destination && factor !== 'totp') return call.fail(400)
    if (!sendFactorCode(world, factor, 'sign-in')) return refuse('CODE_SENT_LIMIT')
    return refuse(codeRequired[factor], destination)
  }
  const result = takeFactorCode(world, factor, 'sign-in', code)
  if (result === 'right') return undefined
  return refuse(result === 'limit' ? 'CODE_INPUT_LIMIT' : 'INCORRECT_CODE')
}

/** When the expired password was given: for a while a new one is then taken without it. */
const expiredPasswordGiven = worldState(() => ({ at: 0 }))
const renewalMs = 900_000

/**
 * A different password given within 900,000 ms, or 15 minutes, of the expired one counts as the
 * new password. The time starts at 0, long past, so nobody can renew before giving the expired
 * password.
 */
const isRenewal = (world: World, password: string) =>
  access(world).isPasswordExpired &&
  password !== access(world).password &&
  expiredPasswordGiven(world).at + renewalMs > Date.now()

export default [
  ...implementOpen(AuthServiceHttpClient, {
    auth({ login: typedLogin, password, code }, _, call) {
      // Only panels of this provider may sign customers in.
      if (!call.headers['x-token']) return call.fail(403, { message: 'x-token is missing' })
      const login = typedLogin?.trim().toLowerCase()
      if (!login) return { error: 'EMPTY_LOGIN' }
      if (!password) return { error: 'EMPTY_PASSWORD' }
      const world = worldOf(login)
      // An unknown login gets the same answer as a wrong password.
      if (!world) return { error: 'INCORRECT_CREDENTIALS' }
      if (refusesAddress(world)) return { error: 'IP_BLOCKED' }
      if (tooManyWrongPasswords(world)) return call.fail(429)

      const isNew = isRenewal(world, password)
      // A password used before is refused with the answer that asked for a new one, so the client
      // stays at that step.
      if (isNew && access(world).usedPasswords.includes(password)) return { error: 'EXPIRED_PASSWORD' }
      if (!isNew && !isPassword(world, password)) {
        noteAttempt(world, 'FAIL')
        return { error: 'INCORRECT_CREDENTIALS' }
      }
      // The state of the account is told only to those who gave the right password.
      if (world.kind === 'deleted') return { error: 'ACCOUNT_DELETED' }
      if (world.kind === 'maintenance') return { error: 'ACCOUNT_ON_MAINTANCE' }
      if (access(world).isPasswordExpired && !isNew) {
        expiredPasswordGiven(world).at = Date.now()
        return { error: 'EXPIRED_PASSWORD' }
      }

      // An account of kind "expiredmail" must confirm a renewal by an e-mail code even if it has
      // no second factor.
      const factor = access(world).secondFactor ?? (isNew && world.kind === 'expiredmail' ? 'email' : undefined)
      const refusal = factor && secondFactorRefusal(world, factor, code, call)
      if (refusal) return refusal
      // Must wait until the code is accepted. The call that brings the code repeats the same new
      // password, and isRenewal would no longer recognise it if it were already the current one.
      if (isNew) changePassword(world, password)
      noteAttempt(world, 'OK')
      return { token: issueToken(world.login) }
    },

    refreshToken(_, __, call) {
      const token = replaceToken(call.token)
      return token ? { token } : { error: 'TOKEN_REVOKED' }
    },

    switchUser({ login, password, code }, world, call) {
      const session = sessionOf(call.token)
      if (!world || !session) return { error: 'TOKEN_REVOKED' }
      const refuse = (error: SwitchUserErrorStatus) => ({ error })
      if (!login) return refuse('EMPTY_TARGET_LOGIN')
      const target = worldOf(login)
      if (!target) return refuse('TARGET_NOT_FOUND')
      // The group is that of the account first signed in to, not of the current one; the new token
      // carries signedInAs on, so the same accounts stay within reach after several switches.
      const linked = groupOf(session.signedInAs).find((account) => account.login === target.login)
      if (!linked) return refuse('TARGET_FORBIDDEN')
      if (target.kind === 'deleted') return refuse('TARGET_DELETED')
      if (target.kind === 'maintenance') return refuse('TARGET_ON_MAINTENANCE')
      if (target.kind === 'banned') return refuse('IP_BLOCKED')
      if (linked.isPasswordChanged) {
        if (!password || tooManyWrongPasswords(target) || !isPassword(target, password))
          return refuse('TARGET_PASSWORD_REQUIRED')
        const factor = access(target).secondFactor
        const refusal = factor && secondFactorRefusal(target, factor, code, call)
        // Refusals have other names when switching; one that isn't in the table becomes
        // INTERNAL_ERROR.
        if (refusal) return refuse(switchRefusals[refusal.error] ?? 'INTERNAL_ERROR')
        // Cleared once password and code were right, so the next switch to this account asks for
        // neither.
        linked.isPasswordChanged = false
      }
      return { token: issueToken(target.login, { signedInAs: session.signedInAs }) }
    },

    logout(_, __, call) {
      revokeToken(call.token)
      return {}
    },
  }),
  ...implementOpen(KeyServiceHttpClient, { getKey: () => ({}) }),
]

/**
 * Stands below its user, which works because it is read only when a call comes in, after the
 * module has loaded.
 */
const switchRefusals: Partial<Record<AuthErrorStatus, SwitchUserErrorStatus>> = {
  CODE_REQUIRED_SMS: 'CODE_REQUIRED_SMS',
  CODE_REQUIRED_EMAIL: 'CODE_REQUIRED_EMAIL',
  CODE_REQUIRED_TOTP: 'CODE_REQUIRED_TOTP',
  INCORRECT_CODE: 'TARGET_INCORRECT_CODE',
  CODE_INPUT_LIMIT: 'INPUT_LIMIT_REACHED',
  CODE_SENT_LIMIT: 'SENT_LIMIT_REACHED',
}
