/** How a customer gets in: password, second factor, and what was tried. */
import { noteActivity } from './activity'
import { checkCode, hideEmail, hidePhone, sendCode, spendCode, type CodeCheck } from './codes'
import { customer } from './customer'
import { day, moscowTime } from '../server/dates'
import { isTotpCode } from './totp'
import { worldState, type World } from '../server/world'

export const initialPassword = process.env.DEMO_PASSWORD ?? 'demo-panel'

export type SecondFactor = 'sms' | 'email' | 'totp'

export interface Access {
  password: string
  /** The provider refuses them as new passwords. */
  usedPasswords: string[]
  isPasswordExpired: boolean
  secondFactor?: SecondFactor
  totpSecret: string
  /** Shown to the customer, not yet proven. */
  offeredTotpSecret?: string
  backupCodes: string[]
  /** Moments of the last wrong passwords. */
  wrongPasswords: number[]
  attempts: { date: string; ip_info: string; result: 'OK' | 'FAIL' | 'FAIL_IP_LIST' | 'RESULT_UNSPECIFIED' }[]
}

export const newBackupCodes = () => Array.from({ length: 10 }, (_, index) => `zorun-${4_210 + index * 37}`)

export const access = worldState<Access>(({ kind }) => ({
  password: initialPassword,
  usedPasswords: [],
  isPasswordExpired: kind === 'expired' || kind === 'expiredmail',
  secondFactor: kind === 'sms' || kind === 'email' || kind === 'totp' ? kind : undefined,
  totpSecret: 'ZORUNDEMOPANEL22',
  backupCodes: kind === 'totp' ? newBackupCodes() : [],
  wrongPasswords: [],
  attempts: [
    { date: `${day(-1)} 09:41:07`, ip_info: '203.0.113.24', result: 'OK' },
    { date: `${day(-3)} 03:12:55`, ip_info: '198.51.100.77', result: 'FAIL' },
    { date: `${day(-12)} 18:30:12`, ip_info: '2001:db8::15', result: 'FAIL_IP_LIST' },
    { date: `${day(-35)} 11:02:40`, ip_info: '192.0.2.8', result: 'RESULT_UNSPECIFIED' },
  ],
}))

const maxWrongPasswords = 10
const wrongPasswordsMs = 600_000

export function tooManyWrongPasswords(world: World) {
  const own = access(world)
  own.wrongPasswords = own.wrongPasswords.filter((moment) => moment > Date.now() - wrongPasswordsMs)
  return own.wrongPasswords.length >= maxWrongPasswords
}

export function isPassword(world: World, typed: string) {
  const own = access(world)
  if (typed === own.password) own.wrongPasswords = []
  else own.wrongPasswords.push(Date.now())
  return typed === own.password
}

type PasswordFault = 'same' | 'used' | 'format'

export function changePassword(world: World, password: string): PasswordFault | undefined {
  const own = access(world)
  if (password === own.password) return 'same'
  if (own.usedPasswords.includes(password)) return 'used'
  if (password.length < 8 || password.length > 64) return 'format'
  own.usedPasswords.push(own.password)
  own.password = password
  own.isPasswordExpired = false
  own.wrongPasswords = []
  customer(world).passwordUpdateDate = moscowTime().slice(0, 10)
  noteActivity(world, 'settings', 'password_change')
  return undefined
}

export const noteAttempt = (world: World, result: 'OK' | 'FAIL' | 'FAIL_IP_LIST') =>
  access(world).attempts.unshift({ date: moscowTime(), ip_info: customer(world).clientIp, result })

/** Where codes of a kind go, as far as the customer may see it before he is in; empty without such a contact. */
export const destinationOf = (world: World, factor: SecondFactor) =>
  factor === 'sms'
    ? hidePhone(customer(world).phone)
    : factor === 'email'
      ? hideEmail(customer(world).contactEmail)
      : ''

/** False when too many were sent. Nothing is sent to an authenticator app: its codes and the one-time ones are at hand. */
export function sendFactorCode(world: World, factor: SecondFactor, purpose: string) {
  if (factor !== 'totp') return sendCode(world, purpose, destinationOf(world, factor)) !== undefined
  const { totpSecret, backupCodes } = access(world)
  console.log(`[demo provider] ${world.login}: secret ${totpSecret}, one-time codes ${backupCodes.join(' ')}`)
  return true
}

/** A right code is spent at once. An authenticator's secret also accepts one of the backup codes. */
export function takeFactorCode(world: World, factor: SecondFactor, purpose: string, code: string): CodeCheck {
  const own = access(world)
  const result = checkCode(
    world,
    purpose,
    code,
    factor === 'totp' ? () => isTotpCode(own.totpSecret, code) || takeBackupCode(own, code) : undefined,
  )
  if (result === 'right') spendCode(world, purpose)
  return result
}

function takeBackupCode(own: Access, code: string) {
  const index = own.backupCodes.indexOf(code.trim())
  if (index >= 0) own.backupCodes.splice(index, 1)
  return index >= 0
}
