/** The older panel's way back in: codes, new passwords, a photo request. Refusals are numbers. */
import { access, changePassword } from '../account/access'
import { checkCode, hideEmail, hidePhone, sendCode, spendCode } from '../account/codes'
import { customer } from '../account/customer'
import { implementOpenPanel, type Call } from '../server/implement'
import { worldOf, worldState, type World } from '../server/world'

const refuse = (code: number, more: object = {}) => ({ error: true, code, ...more })
const userNotFound = refuse(10001)
const isDeleted = refuse(-1)
const sentTooMany = refuse(-42)
const wrongCode = refuse(-36)
const codeExpired = refuse(-40)
const checkedTooMany = refuse(-44)
const changeForbidden = refuse(-33)

type Form = Record<string, string>
/**
 * Turns the typed login into a world before the handler runs, so handlers can count on one. A
 * missing login is looked up as an empty string, and an unknown one is answered with userNotFound.
 */
const forCustomer = (answer: (form: Form, world: World) => unknown) => (form: Form, _: unknown, _call: Call) => {
  const world = worldOf((form.login ?? '').trim().toLowerCase())
  return world ? answer(form, world) : userNotFound
}

/** Codes of every step here are checked alike; a right one stays good for the step that ends the recovery. */
const purpose = 'recovery'

/**
 * The destination is repeated in the reply, so callers mask it first when it comes from the stored
 * account. A falsy id from sendCode becomes the sentTooMany refusal.
 */
function sendRecoveryCode(world: World, destination: string) {
  const code_id = sendCode(world, purpose, destination, 8)
  return code_id ? { code_id, code_destination: destination } : sentTooMany
}
/**
 * Gives undefined for a right code, which lets callers chain with ?? or a plain truth test. It
 * does not spend the code.
 */
function codeRefusal(world: World, code: string) {
  const result = checkCode(world, purpose, code)
  return result === 'right' ? undefined : { wrong: wrongCode, expired: codeExpired, limit: checkedTooMany }[result]
}

const photoRequest = worldState(() => ({ isFiled: false }))

export default implementOpenPanel('login', {
  log: () => ({}),
  logout: () => ({}),

  send_pass_code: forCustomer((_, world) => {
    const { phone, contactEmail, isPhoneVerificationNeeded } = customer(world)
    if (world.kind === 'deleted') return isDeleted
    if (!phone) return refuse(-34)
    if (isPhoneVerificationNeeded) return refuse(-19, { phone: hidePhone(phone), email: hideEmail(contactEmail) })
    return sendRecoveryCode(world, hidePhone(phone))
  }),
  send_unverified_code: forCustomer(({ type }, world) => {
    const { phone, contactEmail } = customer(world)
    if (world.kind === 'deleted') return isDeleted
    // Only 'sms' selects the phone; another type, or none, falls through to the contact email.
    if (type === 'sms') return phone ? sendRecoveryCode(world, hidePhone(phone)) : refuse(-34)
    return contactEmail ? sendRecoveryCode(world, hideEmail(contactEmail)) : refuse(-35)
  }),
  check_code: forCustomer(
    ({ code_id, code_text = '' }, world) => codeRefusal(world, code_text) ?? { code_id: Number(code_id) },
  ),
  change_password: forCustomer(({ code_text = '', password = '' }, world) => {
    // The code is checked again here, not taken on trust from check_code. It is spent only after
    // the password has been accepted, so a refused password can be retried with the same code.
    const refusal = codeRefusal(world, code_text)
    if (refusal) return refusal
    const fault = changePassword(world, password)
    if (fault) return refuse(fault === 'used' ? -30 : -31)
    spendCode(world, purpose)
    return {}
  }),
  change_expired_password: forCustomer(({ old_password, new_password = '' }, world) => {
    // A wrong old password gets the same answer as an unknown login.
    if (old_password !== access(world).password) return userNotFound
    const fault = changePassword(world, new_password)
    return fault ? refuse(fault === 'used' ? -30 : -31) : {}
  }),

  send_selfie_code: forCustomer(({ new_phone = '' }, world) => {
    if (world.kind === 'deleted') return isDeleted
    // Punctuation is dropped before counting: "12 34-56" leaves six digits and is refused, since
    // ten are needed. The number goes back unmasked because the caller has just typed it.
    return new_phone.replace(/\D/g, '').length < 10 ? refuse(-34) : sendRecoveryCode(world, new_phone)
  }),
  check_selfie_limits: forCustomer((_, world) => (photoRequest(world).isFiled ? changeForbidden : {})),
  create_selfie: forCustomer(({ code_text = '', files }, world) => {
    if (world.kind === 'deleted') return isDeleted
    if (photoRequest(world).isFiled) return changeForbidden
    const refusal = codeRefusal(world, code_text)
    if (refusal) return refusal
    // The files field is a JSON list sent as text; an absent field or an empty list is refused
    // while the code is still unspent.
    if (!files || !(JSON.parse(files) as unknown[]).length) return refuse(-33)
    // From here on check_selfie_limits and further create_selfie calls answer changeForbidden, as
    // nothing in these handlers clears the flag.
    photoRequest(world).isFiled = true
    spendCode(world, purpose)
    return {}
  }),
})
