/** The codes by which an administrator or a registrant proves who he is, and the papers that can be ordered. */
import { DomainVerificationError } from '@/service-definitions/domains.legacy'
import { nextId, worldState, type World } from '../../server/world'
import { checkCode, sendCode, spendCode } from '../codes'
import { charge, customer } from '../customer'
import { verifiedOwners } from './administrators'
import { refusal, type DomainHandlers } from './records'
import { toKey } from './registry'

const { SendLimit, WrongCode, CodeExpired, CheckLimit } = DomainVerificationError
const codeLength = 4
const latePhone = '+79990000002'
const confirmedPhones = worldState(() => new Set(['+79990000001']))

const sendCodeTo = (world: World, purpose: string, destination: string) =>
  sendCode(world, purpose, destination, codeLength) ? { verified: false, codeLength } : refusal(SendLimit)
/**
 * `purpose` has to be the very string the code was sent under, so each Check handler and its
 * Confirm build it alike.
 */
function confirmCode(world: World, purpose: string, code: string, confirmed: () => void) {
  const result = checkCode(world, purpose, code)
  if (result !== 'right') return refusal({ wrong: WrongCode, expired: CodeExpired, limit: CheckLimit }[result])
  // Spent before the confirmation is recorded, so that a code serves only once.
  spendCode(world, purpose)
  confirmed()
  return {}
}

/**
 * Used for both the quoted price and the charge, so the two can't drift apart.
 */
const paperPrice = 500

export const personHandlers = {
  hiddenPersonVerifyCheck: ({ fqdn }, world) =>
    verifiedOwners(world).has(toKey(fqdn))
      ? { verified: true }
      : sendCodeTo(world, `owner of ${toKey(fqdn)}`, customer(world).contactEmail),
  // From then on whyNotAdded no longer answers HidePersonError for this name. Both sides use the
  // key form, so the spelling typed does not matter.
  hiddenPersonVerifyConfirm: ({ fqdn, code }, world) =>
    confirmCode(world, `owner of ${toKey(fqdn)}`, code, () => verifiedOwners(world).add(toKey(fqdn))),

  // +79990000001 is confirmed already; the code for +79990000002 comes too late.
  domainPersonVerifyCheck: ({ phone }, world) =>
    confirmedPhones(world).has(phone) ? { verified: true } : sendCodeTo(world, `registrant ${phone}`, phone),
  // The late number is refused before checkCode is asked, whatever code is entered.
  domainPersonVerifyConfirm: ({ phone, code }, world) =>
    phone === latePhone
      ? refusal(CodeExpired)
      : confirmCode(world, `registrant ${phone}`, code, () => confirmedPhones(world).add(phone)),

  getServicesPrice: ({ name }) => ({ zorun: { id: name === 'cert' ? 1 : 2, registrar: 'zorun', price: paperPrice } }),
  getServicesPerson: (_, world) => [
    {
      id: 1,
      country: 'RU',
      postcode: '190000',
      address_ru: customer(world).postalAddress?.replace(/^\d+, /, ''),
      fio_ru: customer(world).fullName,
    },
  ],
  // An order number is given only if the charge went through.
  createServiceOrder: (_, world) => (charge(world, paperPrice) ? { id: nextId() } : { error: { code: 11 } }),
} satisfies DomainHandlers
