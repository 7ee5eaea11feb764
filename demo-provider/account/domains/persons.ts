/** The administrators of the account's domains, as the older panel keeps them, and the papers that can be ordered. */
import { toUnicode } from '@/core/text/domainNames'
import type { DomainPerson, PersonControl, PersonPhone } from '@/service-definitions/domainPersons'
import { DomainVerificationError } from '@/service-definitions/domains.legacy'
import { nextId, worldState, type World } from '../../server/world'
import { checkCode, sendCode, spendCode } from '../codes'
import { charge, customer } from '../customer'
import { domainTree, listOf, refusal, registrationOf, type DomainHandlers } from './records'
import { toKey } from './registry'

const address = { country_code: 'RU', postal_code: '190000', area: 'Санкт-Петербург', locality: 'Санкт-Петербург' }
const contacts = (world: World): DomainPerson => {
  const phone = { country_code: 'RU', number: '+79215550110' }
  return {
    security_email: customer(world).contactEmail,
    emails: [customer(world).contactEmail],
    sms_security_phone: phone,
    phones: [phone],
    post_address: { ...address, additional_info: 'ул. Почтамтская, д. 9, кв. 4' },
    international_post_address: {
      ...address,
      area: 'Sankt-Peterburg',
      locality: 'Sankt-Peterburg',
      additional_info: 'ul. Pochtamtskaya, d. 9, kv. 4',
    },
  }
}
const owner = (world: World): DomainPerson => ({
  hash: 'klimova',
  person_type: 'PHYSICAL_PERSON',
  full_name: 'Климова Вера Андреевна',
  international_name: 'Klimova Vera Andreevna',
  birthday: '1988-03-14',
  identity_document: {
    type: 'passport',
    identifier: '4012 345678',
    issue_date: '2014-05-20',
    issued_by: 'ТП № 7 ОУФМС России',
  },
  is_esia_confirmed: true,
  ...contacts(world),
})
const company = (world: World): DomainPerson => ({
  hash: 'romashka',
  person_type: 'LEGAL_ENTITY',
  company_name: 'ООО "Ромашка"',
  international_company_name: 'OOO "Romashka"',
  taxpayer_number: '7801234564',
  kpp_number: '780101001',
  legal_address: { ...address, additional_info: 'Невский пр., д. 1' },
  ...contacts(world),
})

/** By the domain's name: each domain has a record of its own, also where the person is the same. */
const administrators = worldState(() => new Map<string, DomainPerson>())

function administratorOf(world: World, fqdn: string) {
  const all = administrators(world)
  if (!all.has(fqdn)) {
    const person = /\.(com|online)$/.test(fqdn) ? company(world) : owner(world)
    all.set(fqdn, { id: nextId(), ...person })
  }
  return all.get(fqdn)!
}

export const personControls = (world: World): PersonControl[] =>
  [...domainTree(world).keys()]
    .filter((domain) => registrationOf(world, domain).is_our)
    .map(({ id, fqdn }) => ({ id, fqdn: toUnicode(fqdn), person: administratorOf(world, fqdn) }))

/** Names whose hidden administrator the customer has proved to be. */
export const verifiedOwners = worldState(() => new Set<string>())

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
  loadPersonControls: (_, world) => personControls(world),
  validatePersonControl: ({ values }) =>
    String(values.security_email).includes('@') ? {} : { person_attributes: { security_email: { code: 'INVALID' } } },
  updatePersonControl({ personIds, personParameters }, world) {
    for (const { person } of personControls(world)) {
      if (!listOf(personIds).includes(String(person.id))) continue
      if (personParameters?.emails) person.emails = listOf(personParameters.emails)
      if (personParameters?.phones) person.phones = personParameters.phones as PersonPhone[]
    }
    return {}
  },
  getPersonUpdateProhibitions: () => ({}),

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
      address_ru: customer(world).postalAddress,
      fio_ru: customer(world).fullName,
    },
  ],
  createServiceOrder: (_, world) => (charge(world, paperPrice) ? { id: nextId() } : { error: { code: 11 } }),
} satisfies DomainHandlers
