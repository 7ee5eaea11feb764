/** A registrant's phone is confirmed once, by a code. +79990000001 is confirmed already; the code for +79990000002 comes too late. */
import { DomainVerificationError } from '@/service-definitions/domains.legacy'
import { worldState } from '../../server/world'
import { checkCode, sendCode, spendCode } from '../codes'
import { refusal, type DomainHandlers } from './records'

const { SendLimit, WrongCode, CodeExpired, CheckLimit } = DomainVerificationError
const codeLength = 4
const latePhone = '+79990000002'
const confirmedPhones = worldState(() => new Set(['+79990000001']))

export const registrantPhoneHandlers = {
  domainPersonVerifyCheck({ phone }, world) {
    if (confirmedPhones(world).has(phone)) return { verified: true }
    return sendCode(world, `registrant ${phone}`, phone, codeLength)
      ? { verified: false, codeLength }
      : refusal(SendLimit)
  },
  domainPersonVerifyConfirm({ phone, code }, world) {
    const result = phone === latePhone ? 'expired' : checkCode(world, `registrant ${phone}`, code)
    if (result !== 'right') return refusal({ wrong: WrongCode, expired: CodeExpired, limit: CheckLimit }[result])
    spendCode(world, `registrant ${phone}`)
    confirmedPhones(world).add(phone)
    return {}
  },
} satisfies DomainHandlers
