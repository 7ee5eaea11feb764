/** The codes by which an administrator or a registrant proves who he is, and the papers that can be ordered. */
import { DomainVerificationError } from '@/service-definitions/domains.legacy'
import { nextId, type World } from '../../server/world'
import { checkCode, sendCode, spendCode } from '../codes'
import { charge, customer } from '../customer'
import { verifiedOwners } from './administrators'
import { refusal, type DomainHandlers } from './records'
import { toKey } from './registry'

const { SendLimit, WrongCode, CodeExpired, CheckLimit } = DomainVerificationError
const sendCodeTo = (world: World, purpose: string, destination: string) =>
  sendCode(world, purpose, destination) ? { verified: false, codeLength: 6 } : refusal(SendLimit)
function confirmCode(world: World, purpose: string, code: string, confirmed = () => {}) {
  const result = checkCode(world, purpose, code)
  if (result !== 'right') return refusal({ wrong: WrongCode, expired: CodeExpired, limit: CheckLimit }[result])
  spendCode(world, purpose)
  confirmed()
  return {}
}

const paperPrice = 500

export const personHandlers = {
  hiddenPersonVerifyCheck: ({ fqdn }, world) =>
    verifiedOwners(world).has(toKey(fqdn))
      ? { verified: true }
      : sendCodeTo(world, `owner of ${toKey(fqdn)}`, customer(world).contactEmail),
  hiddenPersonVerifyConfirm: ({ fqdn, code }, world) =>
    confirmCode(world, `owner of ${toKey(fqdn)}`, code, () => verifiedOwners(world).add(toKey(fqdn))),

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
  createServiceOrder: (_, world) => (charge(world, paperPrice) ? { id: nextId() } : { error: { code: 11 } }),
} satisfies DomainHandlers
