/** The part of the account's services that changes its owner, its phone and who may come in. */
import { isIP } from 'node:net'
import * as account from '@/service-definitions/customerProtected.v1'
import { access, changePassword, isPassword, tooManyWrongPasswords } from '../account/access'
import { checkCode, hidePhone, sendCode, spendCode } from '../account/codes'
import { customer, ownerDetails } from '../account/customer'
import { ipAccess } from '../account/ipAccess'
import { moscowTime } from '../server/dates'
import { implement } from '../server/implement'
import { worldState, type World } from '../server/world'

/** Codes of all these forms are counted together; the fifth within an hour is not sent. */
const purpose = 'account settings'
/**
 * Every form here shares one purpose, so a code sent for one of them is checked against the same
 * record as a code sent for another. A falsy result means that nothing was sent, and callers turn
 * it into their own limit error.
 */
const sendTo = (world: World, phone: string) => sendCode(world, purpose, phone, 8, 4)

/** Nothing for a right code, which is spent with it unless it will be needed once more. */
function codeError(world: World, code: string, { keep = false } = {}) {
  // Eight zeros count as expired without asking checkCode, so that outcome can be had at will.
  const result = code === '00000000' ? 'expired' : checkCode(world, purpose, code)
  // Both branches give undefined, which callers read as success; void drops whatever spendCode
  // returns.
  if (result === 'right') return keep ? undefined : void spendCode(world, purpose)
  return ({ wrong: 'WRONG_CODE', expired: 'CODE_EXPIRED', limit: 'HOURLY_LIMIT_EXCEEDED' } as const)[result]
}
/** For methods that know no limit. */
const wrongCode = (error: string) => (error === 'CODE_EXPIRED' ? error : 'WRONG_CODE')

/**
 * Leaves the digits alone, so that "+7 900 000-00-00" and "+79000000000" both become "79000000000"
 * and compare as equal.
 */
const digits = (phone: string) => phone.replace(/\D/g, '')
/**
 * Needs a leading plus and 10 to 15 digits; spaces, brackets and dashes between them don't count.
 */
const isPhone = (phone: string) => phone.startsWith('+') && /^\d{10,15}$/.test(digits(phone))

/** Becomes the account's phone once both codes are right. */
const newPhone = worldState(() => ({ number: '' }))

/**
 * The passport is replaced as a whole, not merged, so a field absent from the profile also
 * disappears from the stored passport. Whether there is a passport follows from its number alone.
 */
function savePerson(world: World, { birth_date, pp_series, pp_num, pp_date, pp_mil }: account.PersonProfile) {
  const passport = {
    has_passport: Boolean(pp_num),
    series: pp_series,
    number: pp_num,
    issue_date: pp_date,
    issued_by: pp_mil,
  }
  Object.assign(ownerDetails(world), { birth_date, passport })
}
/**
 * An organisation's details live in two places: the postal address and the bank on the customer,
 * the rest in the owner's details. updateOrgDetails writes the same three customer fields, so the
 * two must keep to the same names.
 */
function saveOrganization(world: World, legal: account.LegalProfile) {
  Object.assign(customer(world), { postalAddress: legal.pa_address, bankName: legal.bank_name, bik: legal.bik })
  Object.assign(ownerDetails(world), {
    company_name: legal.company,
    taxpayer_number: legal.inn,
    kpp: legal.kpp,
    legal_address: legal.ja_address,
    organization_phone: legal.org_phone,
    correspondent_account: legal.c_acc,
    settlement_account: legal.r_acc,
  })
}

/**
 * Set by createAccessRestorationOrder and not reset by any method here. Once it is true, neither
 * another code nor a second order is given.
 */
const restoration = worldState(() => ({ isOrdered: false }))

/** What programs of the customer may ask for. */
const apiMethods = ['account', 'domains', 'dns', 'sites', 'mysql', 'ftp', 'mail', 'backup', 'cloud']
/**
 * Keeps the names that are switched off, so the empty list at the start means that every method is
 * on. The general switch is separate and leaves this list as it is.
 */
const apiAccess = worldState(() => ({ isEnabled: false, disabled: [] as string[] }))

/**
 * Both lists are searched whichever one the address is meant for, so an address can stand in one
 * of them at most. To move it, remove it from the first list before adding it to the second.
 */
function addIp(world: World, list: 'allowed' | 'blocked', ip: string) {
  const own = ipAccess(world)
  const has = (entries: account.IpAccessEntry[]) => entries.some((entry) => entry.ip === ip)
  // isIP gives 0 for anything but a plain IPv4 or IPv6 address, so a range with a mask is refused
  // too.
  if (!isIP(ip)) return { error: { code: 'INVALID_IP' as const } }
  if (has(own.allowed)) return { error: { code: 'IP_ALREADY_IN_ALLOWED_LIST' as const } }
  if (has(own.blocked)) return { error: { code: 'IP_ALREADY_IN_BLOCKED_LIST' as const } }
  const entry = { ip, date_created: moscowTime() }
  own[list].push(entry)
  return { entry }
}
function removeIp(world: World, list: 'allowed' | 'blocked', ip: string) {
  const own = ipAccess(world)
  // An address that isn't in the list changes nothing and still gets the usual empty answer.
  own[list] = own[list].filter((entry) => entry.ip !== ip)
  if (!own.allowed.length) own.mode = 'ACCESS_MODE_BLOCK_LIST' // or nobody could come in
  return {}
}

export default [
  ...implement(account.ProfileServiceHttpClient, {
    updateOrgDetails({ russian, ukrainian }, world) {
      // One of the two forms must be present, or taking it apart throws. The fields named here go
      // to the customer under other names; whatever is left goes to the owner's details unchanged.
      const { email, postal_address, bank_name, bik, receive_news, ...more } = (russian ?? ukrainian)!
      Object.assign(customer(world), { billingEmail: email, postalAddress: postal_address, bankName: bank_name, bik })
      Object.assign(ownerDetails(world), more)
      // Relies on the owner's details already having a notification object.
      ownerDetails(world).notification!.receive_news = receive_news
      return { success: {} }
    },
    updateProfile({ person, legal, code_text }, world) {
      // Comes before the code is looked at, so a refused customer doesn't spend a code.
      if (customer(world).isInfoChangeDisabled) return { error: { code: 'CANNOT_EDIT' } }
      const error = codeError(world, code_text)
      if (error) return { error: { code: wrongCode(error) } }
      // Both kinds of profile carry the contact name and mail, so these are read once, from the
      // person if both are given.
      const { cont_fio: fullName, cont_mail: contactEmail } = (person ?? legal)!
      Object.assign(customer(world), { fullName, contactEmail, isOrganization: Boolean(legal) })
      if (person) savePerson(world, person)
      if (legal) saveOrganization(world, legal)
      return { success: {} }
    },
    sendVerificationCode(_, world) {
      // The code is addressed to the result of hidePhone, not to the full number.
      const code_id = sendTo(world, hidePhone(customer(world).phone))
      return code_id ? { success: { code_id } } : { error: { code: 'HOURLY_LIMIT_EXCEEDED' } }
    },
    checkVerificationCode({ code_text }, world) {
      // The code is kept, because updateProfile asks for the same one again and spends it there.
      const error = codeError(world, code_text, { keep: true })
      return error ? { error: { code: error } } : { success: {} }
    },
  }),

  ...implement(account.PhoneVerificationServiceHttpClient, {
    sendChangeVerificationCode({ new_phone }, world) {
      const { phone, plan, isMasterLogin } = customer(world)
      if (plan.group === 'free') return { error: { code: 'FREE_HOSTING' } }
      if (!isMasterLogin) return { error: { code: 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT' } }
      if (!phone) return { error: { code: 'NO_CURRENT_PHONE' } }
      if (!isPhone(new_phone)) return { error: { code: 'INVALID_PHONE' } }
      // Compares digits, so the present number in another spelling is still the same phone.
      if (digits(phone) === digits(new_phone)) return { error: { code: 'SAME_PHONE' } }
      // Remembered here because the confirmation brings two codes and no number.
      newPhone(world).number = new_phone
      // One call covers both phones, so a change counts as one sending towards the hourly limit.
      return sendTo(world, `${phone} and ${new_phone}`) ? { success: {} } : { error: { code: 'RATE_LIMITED' } }
    },
    confirmPhoneChange({ old_phone_code, new_phone_code }, world) {
      // Both codes are checked under the same purpose, so the first check must keep the code: if
      // it were spent there, the second check would find nothing to match. An error in the first
      // leaves the second unchecked.
      const error = codeError(world, old_phone_code, { keep: true }) ?? codeError(world, new_phone_code)
      // This method has no answer of its own for an expired code, which is reported as a wrong
      // one.
      if (error) return { error: { code: error === 'HOURLY_LIMIT_EXCEEDED' ? 'RATE_LIMITED' : 'WRONG_CODE' } }
      customer(world).phone = newPhone(world).number
      return { success: {} }
    },
    sendCreateVerificationCode({ new_phone }, world) {
      if (!isPhone(new_phone)) return { error: { code: 'INVALID_PHONE' } }
      const code_id = sendTo(world, new_phone)
      return code_id ? { success: { code_id } } : { error: { code: 'HOURLY_LIMIT_EXCEEDED' } }
    },
    confirmCreatePhone({ new_phone, code_text }, world) {
      // An account that already has a phone must go through confirmPhoneChange; the code stays
      // unspent here.
      if (customer(world).phone) return { error: { code: 'PHONE_ALREADY_ADDED' } }
      const error = codeError(world, code_text)
      if (error) return { error: { code: wrongCode(error) } }
      customer(world).phone = new_phone
      return { success: {} }
    },
  }),

  ...implement(account.SecurityServiceHttpClient, {
    changePassword({ old_password, new_password }, world) {
      // The limit comes first, so past it even the right old password is refused.
      if (tooManyWrongPasswords(world)) return { error: { code: 'RATE_LIMITED' } }
      if (!isPassword(world, old_password)) return { error: { code: 'WRONG_OLD_PASSWORD' } }
      // Gives nothing on success, otherwise a reason that serves as a key of the table below. A
      // new reason needs a new line there.
      const fault = changePassword(world, new_password)
      if (!fault) return { success: {} }
      const codes = {
        same: 'SAME_AS_OLD_PASSWORD',
        used: 'PASSWORD_ALREADY_USED',
        format: 'INVALID_PASSWORD_FORMAT',
      } as const
      return { error: { code: codes[fault] } }
    },
    sendAccessRestorationCode({ new_phone }, world) {
      if (!isPhone(new_phone)) return { error: { code: 'INVALID_PHONE' } }
      if (restoration(world).isOrdered) return { error: { code: 'PHONE_CHANGE_FORBIDDEN' } }
      const code_id = sendTo(world, new_phone)
      return code_id ? { success: { code_id } } : { error: { code: 'HOURLY_LIMIT_EXCEEDED' } }
    },
    createAccessRestorationOrder({ code_text }, world) {
      if (restoration(world).isOrdered) return { error: { code: 'ORDER_ALREADY_EXISTS' } }
      const error = codeError(world, code_text)
      if (error) return { error: { code: wrongCode(error) } }
      restoration(world).isOrdered = true
      return { success: {} }
    },
    checkAccessRestorationOrder: (_, world) => ({ exists: restoration(world).isOrdered }),
    getLoginAttempts: (_, world) => ({ entry: access(world).attempts }),
  }),

  ...implement(account.ApiAccessServiceHttpClient, {
    changeApiPassword({ password, api_password }, world) {
      if (!customer(world).isMasterLogin) return { error: { code: 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT' } }
      if (!isPassword(world, password)) return { error: { code: 'WRONG_PASSWORD' } }
      // Spaces at the ends don't count towards the six characters: "  abcd  " has four and is
      // refused.
      return api_password.trim().length < 6 ? { error: { code: 'INVALID_PASSWORD_FORMAT' } } : { success: {} }
    },
    getState: (_, world) => ({ enabled: apiAccess(world).isEnabled }),
    // The assignment is also the answer, so the caller gets the stored value back.
    setState: ({ enabled }, world) => ({ enabled: (apiAccess(world).isEnabled = enabled) }),
    setDisabledMethod({ disabled_method }, world) {
      if (!customer(world).isMasterLogin) return { error: { code: 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT' } }
      // Filtering the known names drops unknown ones and keeps their order: "dns", "other",
      // "account" is stored as "account", "dns". The former list is replaced, not extended.
      apiAccess(world).disabled = apiMethods.filter((name) => disabled_method.includes(name))
      return {}
    },
    setEnabledMethod({ enabled_method }, world) {
      if (!customer(world).isMasterLogin) return { error: { code: 'CANNOT_CHANGE_FROM_SLAVE_ACCOUNT' } }
      // The reverse of setDisabledMethod: what isn't named is switched off. Enabling "dns" alone
      // disables the other eight.
      apiAccess(world).disabled = apiMethods.filter((name) => !enabled_method.includes(name))
      return { success: {} }
    },
  }),

  ...implement(account.IpAccessServiceHttpClient, {
    getAccessPolicy(_, world) {
      // Joins two separate states, since the disabled methods are kept with the API access and not
      // with the addresses.
      const { mode, allowed, blocked } = ipAccess(world)
      return { mode, allowed_ip: allowed, blocked_ip: blocked, disabled_api_method: apiAccess(world).disabled }
    },
    getAllowedIpList: (_, world) => ({ allowed_ip: ipAccess(world).allowed }),
    getBlockedIpList: (_, world) => ({ blocked_ip: ipAccess(world).blocked }),
    addAllowedIp: ({ ip }, world) => addIp(world, 'allowed', ip),
    removeAllowedIp: ({ ip }, world) => removeIp(world, 'allowed', ip),
    addBlockedIp: ({ ip }, world) => addIp(world, 'blocked', ip),
    removeBlockedIp: ({ ip }, world) => removeIp(world, 'blocked', ip),
    setMode({ mode }, world) {
      ipAccess(world).mode = mode
      return {}
    },
  }),
]
