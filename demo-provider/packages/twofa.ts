/*
 * Answers requests about the second factor of an account: which methods can be used, switching
 * them on and off, sending codes, and showing backup codes. The access record of the world holds
 * the one active factor, the offered TOTP secret and the backup codes, and the handlers share it.
 * Switching on TOTP takes two calls, since generateTotpConfig stores the secret that enableMethod
 * later compares. Handlers that change the factor run their own checks first, then ask for
 * confirmation, and write last.
 */
import { ManageServiceHttpClient, type GetMethodStatusResponse } from '@/service-definitions/twofa.v1'
import { access, newBackupCodes, sendFactorCode, type SecondFactor } from '../account/access'
import { noteActivity } from '../account/activity'
import { customer, money } from '../account/customer'
import { implement } from '../server/implement'
import { isTotpCode } from '../account/totp'
import { unconfirmed } from '../account/verification'
import type { World } from '../server/world'

/**
 * The order here is the order in which getMethods lists them, and isMethod accepts exactly these
 * names.
 */
const methods: readonly SecondFactor[] = ['email', 'totp', 'sms']
const smsPrice = 50

/** Why a method can't be switched on; an empty list: it can. */
function obstacles(world: World, name: string): NonNullable<GetMethodStatusResponse['reason']> {
  // At most one reason comes back, the first that applies: a free plan without a phone yields
  // UNAVAILABLE_ON_PLAN and says nothing of the phone. TOTP needs no destination, so it has no
  // obstacles.
  const { contactEmail, phone, isPhoneVerificationNeeded, plan } = customer(world)
  if (name === 'email') return contactEmail ? [] : ['INVALID_DESTINATION_FORMAT']
  if (name !== 'sms') return []
  if (plan.group === 'free') return ['UNAVAILABLE_ON_PLAN']
  if (!phone) return ['INVALID_DESTINATION_FORMAT']
  return isPhoneVerificationNeeded ? ['DESTINATION_VERIFICATION_REQUIRED'] : []
}
/**
 * The cast only satisfies the typing of includes; the list decides at run time.
 */
const isMethod = (name: string): name is SecondFactor => methods.includes(name as SecondFactor)

export default implement(ManageServiceHttpClient, {
  getMethods: (_, world) => ({
    method: methods.map((name) => ({
      name,
      available: !obstacles(world, name).length,
      enabled: access(world).secondFactor === name,
    })),
  }),
  getMethodStatus({ name }, world) {
    const reason = obstacles(world, name)
    return { available: !reason.length, reason }
  },
  enableMethod({ name, totp }, world) {
    const own = access(world)
    // The name is tested separately because obstacles returns an empty list for a name it doesn't
    // know.
    if (!isMethod(name) || obstacles(world, name).length) return { error: { code: 'METHOD_NOT_AVAILABLE' } }
    if (own.secondFactor === name) return { error: { code: 'METHOD_ALREADY_ENABLED' } }
    // With a balance of 49 the request ends here; with 50 it passes and the charge below leaves 0.
    if (name === 'sms' && money(world).balance < smsPrice) return { error: { code: 'INSUFFICIENT_FUNDS' } }
    if (name === 'totp') {
      // The secret must be the one offered last, as each new offer overwrites the one before.
      if (!totp || totp.secret !== own.offeredTotpSecret) return { error: { code: 'INVALID_TOTP_SECRET' } }
      if (!isTotpCode(totp.secret, totp.code)) return { error: { code: 'INVALID_CODE' } }
    }
    // Stands after the other refusals and before the first write, so an unconfirmed request costs
    // no money and leaves the factor as it was.
    const refusal = unconfirmed(world)
    if (refusal) return refusal
    if (name === 'sms') money(world).balance -= smsPrice
    // The assertion holds because the TOTP branch above has already returned when totp is missing.
    // Each enabling brings a new set of backup codes.
    if (name === 'totp') Object.assign(own, { totpSecret: totp!.secret, backupCodes: newBackupCodes() })
    // There is a single field for the factor, so enabling a second method replaces the first.
    own.secondFactor = name
    noteActivity(world, 'settings', 'twofa_enable', { method: name })
    return {}
  },
  disableCurrentMethod(_, world) {
    if (!access(world).secondFactor) return { error: { code: 'NO_METHODS_ENABLED' } }
    const refusal = unconfirmed(world)
    if (refusal) return refusal
    access(world).secondFactor = undefined
    noteActivity(world, 'settings', 'twofa_disable')
    return {}
  },
  disableMethod({ name }, world) {
    if (access(world).secondFactor !== name) return { error: { code: 'METHOD_NOT_ENABLED' } }
    const refusal = unconfirmed(world)
    if (refusal) return refusal
    access(world).secondFactor = undefined
    return {}
  },
  sendCode({ name }, world) {
    // TOTP codes are computed on the customer's device, so there is nothing to send.
    if (!isMethod(name) || name === 'totp') return { error: { code: 'METHOD_NOT_AVAILABLE' } }
    return sendFactorCode(world, name, 'confirmation') ? {} : { error: { code: 'RATE_LIMIT_EXCEEDED' } }
  },
  generateTotpConfig(_, world) {
    const refusal = unconfirmed(world)
    if (refusal) return refusal
    const secret = (access(world).offeredTotpSecret = newSecret())
    return { config: { secret, uri: `otpauth://totp/Zorun:${world.login}?secret=${secret}&issuer=Zorun` } }
  },
  getBackupCodes(_, world) {
    const { secondFactor, backupCodes } = access(world)
    // Disabling leaves the backup codes in the record; this test keeps them from being shown while
    // TOTP is not the active factor.
    if (secondFactor !== 'totp') return { error: { code: 'CODES_NOT_ENABLED' } }
    return unconfirmed(world) ?? { result: { code: backupCodes.map((code) => ({ code })) } }
  },
})

/**
 * Draws 32 characters from the base32 alphabet, 5 bits each, which decode to 20 bytes. Standing
 * below its use does no harm: the handlers run after the module has loaded.
 */
const newSecret = () =>
  Array.from({ length: 32 }, () => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'[Math.floor(Math.random() * 32)]).join('')
