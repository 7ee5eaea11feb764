/*
 * Manages an account's passkeys and checks the proofs that a signed-in customer gives before a
 * guarded action. A passkey's answer, a password or a second-factor code each end in
 * confirm(world), and deletePasskey asks `unconfirmed` whether that has happened. Passkeys live in
 * one list per account that the handlers change in place.
 */
import { PasskeyServiceHttpClient, VerificationServiceHttpClient } from '@/service-definitions/authProtected.v1'
import { access, isPassword, takeFactorCode, tooManyWrongPasswords, type SecondFactor } from '../account/access'
import { noteActivity } from '../account/activity'
import { moscowTime } from '../server/dates'
import { implement } from '../server/implement'
import { confirm, unconfirmed } from '../account/verification'
import { creationOptions, isAnswer, passkeys, requestOptions } from '../account/webauthn'

const maxPasskeys = 3
const maxComment = 100

export default [
  ...implement(PasskeyServiceHttpClient, {
    startRegistration: (_, world, call) => creationOptions(world, call),
    finishRegistration({ session_id, registration_response: answer, app_name }, world, call) {
      // The answer must fit the registration that was started, and this is checked before the
      // limit, so a wrong answer never learns that the list is full.
      if (!isAnswer(session_id, answer, call)) return { error: { code: 'INCORRECT_PASSKEY' } }
      if (passkeys(world).length >= maxPasskeys) return { error: { code: 'TOO_MANY_PASSKEYS' } }
      const passkey = { id: answer.id, name: app_name ?? 'Passkey', comment: '', created_at: moscowTime() }
      passkeys(world).push(passkey)
      noteActivity(world, 'settings', 'passkey_add', { name: passkey.name })
      return { passkey }
    },
    startAuthenticationVerification: (_, world, call) => requestOptions(call, world),
    finishAuthenticationVerification({ session_id, authentication_response: answer }, world, call) {
      // A valid answer isn't enough: the key must also be in this account's own list.
      if (!isAnswer(session_id, answer, call) || !passkeys(world).some(({ id }) => id === answer.id))
        return { error: { code: 'INCORRECT_PASSKEY' } }
      confirm(world)
      return { success: true }
    },
    listPasskeys: (_, world) => ({ passkey: passkeys(world) }),
    deletePasskey({ id }, world) {
      const refusal = unconfirmed(world)
      // Returned as it is, before the key is looked up, so without a confirmation the caller
      // doesn't learn whether the id exists.
      if (refusal) return refusal
      const index = passkeys(world).findIndex((key) => key.id === id)
      if (index < 0) return { error: { code: 'INTERNAL_ERROR' } }
      const [removed] = passkeys(world).splice(index, 1)
      noteActivity(world, 'settings', 'passkey_remove', { name: removed!.name })
      return { success: true }
    },
    updatePasskeyComment({ id, comment }, world) {
      const passkey = passkeys(world).find((key) => key.id === id)
      if (!passkey) return { error: { code: 'INTERNAL_ERROR' } }
      // 100 characters still pass and 101 are refused, leaving the old comment in place.
      if (comment.length > maxComment) return { error: { code: 'COMMENT_TOO_LONG' } }
      passkey.comment = comment
      return { passkey }
    },
  }),

  ...implement(VerificationServiceHttpClient, {
    verifyAuthentification({ method, password = '', code = '' }, world) {
      const { secondFactor } = access(world)
      if (method === 'password') {
        // An account with a second factor can't confirm by password alone.
        if (secondFactor) return { error: { code: 'VERIFICATION_NOT_ALLOWED' } }
        if (tooManyWrongPasswords(world)) return { error: { code: 'RATE_LIMIT_EXCEEDED' } }
        if (!isPassword(world, password)) return { error: { code: 'VERIFICATION_DATA_INVALID' } }
      } else {
        // "2fa_sms" becomes "sms", while backup codes are treated as a form of totp.
        const factor = method === '2fa_backup_codes' ? 'totp' : (method.replace('2fa_', '') as SecondFactor)
        // Only the account's own factor is accepted. Without one, secondFactor is undefined and no
        // method of this branch matches.
        if (factor !== secondFactor) return { error: { code: 'VERIFICATION_NOT_ALLOWED' } }
        // The purpose is 'confirmation', where signing in uses 'sign-in'.
        const result = takeFactorCode(world, factor, 'confirmation', code)
        if (result === 'limit') return { error: { code: 'RATE_LIMIT_EXCEEDED' } }
        if (result !== 'right') return { error: { code: 'VERIFICATION_DATA_INVALID' } }
      }
      // Reached only when one of the two branches has accepted its proof, as each failure returns
      // before this.
      confirm(world)
      return {}
    },
  }),
]
