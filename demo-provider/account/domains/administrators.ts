/** The administrators of the account's domains, as the older panel keeps them. Those of `cloud` are in the structured form. */
import { toUnicode } from '@/core/text/domainNames'
import type { DomainPerson, PersonControl, PersonPhone } from '@/service-definitions/domainPersons'
import { nextId, worldState, type World } from '../../server/world'
import { customer } from '../customer'
import { domainTree, findByName, listOf, registrationOf, type DomainHandlers } from './records'
import { toKey } from './registry'

/**
 * Keeps one administrator record per domain and answers the panel's requests to list, check and
 * edit them. administratorOf makes a record on first request, choosing the person and his marks by
 * the domain's name and the world's kind, and stores it in administrators. personControls hands
 * out those stored objects themselves, which is why updatePersonControl can edit what it gets from
 * there. Domains with a hidden administrator get a substitute until verifiedOwners holds their
 * name.
 */
const startsWith = (fqdn: string, word: string) => fqdn.startsWith(`${word}-`)

const city = (name: string) => ({ country_code: 'RU', postal_code: '190000', area: name, locality: name })
/**
 * Contacts are built anew for each record, so editing the emails or phones of one domain leaves
 * the others as they are. Domains beginning with studio-, renew- or shop- get a mailbox at their
 * own name instead of the customer's contact address.
 */
const contacts = (world: World, fqdn: string): DomainPerson => {
  const phone = { country_code: 'RU', number: '+79215550110' }
  const hasOwnMailbox = ['studio', 'renew', 'shop'].some((word) => startsWith(fqdn, word))
  return {
    security_email: customer(world).contactEmail,
    emails: [hasOwnMailbox ? `admin@${fqdn}` : customer(world).contactEmail],
    sms_security_phone: phone,
    phones: [phone],
    post_address: { ...city('Санкт-Петербург'), additional_info: 'ул. Почтамтская, д. 9, кв. 4' },
    international_post_address: { ...city('Sankt-Peterburg'), additional_info: 'ul. Pochtamtskaya, d. 9, kv. 4' },
  }
}
const passport = { issue_date: '2014-05-20', issued_by: 'ТП № 7 ОУФМС России' }
export const owner: DomainPerson = {
  hash: '4012345678',
  person_type: 'PHYSICAL_PERSON',
  full_name: 'Климова Вера Андреевна',
  international_name: 'Klimova Vera Andreevna',
  birthday: '1988-03-14',
  identity_document: { type: 'passport', identifier: '4012 345678', ...passport },
}
export const company: DomainPerson = {
  hash: '7801234564',
  person_type: 'LEGAL_ENTITY',
  company_name: 'ООО "Ромашка"',
  international_company_name: 'OOO "Romashka"',
  taxpayer_number: '7801234564',
  kpp_number: '780101001',
  legal_address: { ...city('Санкт-Петербург'), additional_info: 'Невский пр., д. 1' },
}

/**
 * Returns a copy in which the address is split into fields. A company needs no more than that; a
 * physical person also gets a split name and a split identity document.
 */
function structured(person: DomainPerson, fqdn: string): DomainPerson {
  const address = (town: string, street: string) => ({
    country_code: 'RU',
    postal_code: '190000',
    region: town,
    city: town,
    street,
    house: '9',
    flat: '4',
  })
  const post_address = address('Санкт-Петербург', 'ул. Почтамтская')
  const addresses = { post_address, international_post_address: address('Sankt-Peterburg', 'ul. Pochtamtskaya') }
  if (person.company_name) return { ...person, ...addresses, legal_address: post_address, is_normalized: 1 }

  const name = { last_name: 'Климова', first_name: 'Вера', middle_name: 'Андреевна' }
  const latin = { last_name: 'Klimova', first_name: 'Vera', middle_name: 'Andreevna' }
  const identity_document = { type: 'RF_PASSPORT', series: '4012', number: '345678', issue_id: '780-007', ...passport }
  const reading = { ...addresses, identity_document, birthday: person.birthday }
  // An unchecked person keeps his flat fields. The split reading goes to normalize_order as a
  // proposal, and is_normalized stays 0.
  if (startsWith(fqdn, 'unchecked')) {
    const parsed_data = { ...reading, full_name: name, international_name: latin }
    return { ...person, is_normalized: 0, normalize_order: { parsed_data } }
  }
  // Gives the Latin name parts their own keys, for example last_name becomes
  // international_last_name, so that they don't overwrite the Russian ones in the spread below.
  const latinName = Object.entries(latin).map(([part, value]) => [`international_${part}`, value])
  return { ...person, ...reading, ...name, ...Object.fromEntries(latinName), is_normalized: 1, is_esia_confirmed: true }
}

/** By the domain's name: each domain has a record of its own, also where the person is the same. */
export const administrators = worldState(() => new Map<string, DomainPerson>())

/**
 * The first call fixes the record; later calls return the same object, with any edits made since.
 * Code that replaces an administrator sets a new entry in the map instead.
 */
export function administratorOf(world: World, fqdn: string) {
  const all = administrators(world)
  if (!all.has(fqdn)) {
    // In a company's account every domain belongs to the company. Elsewhere the ending decides:
    // .com and .online are the company's, the rest the owner's.
    const isOfCompany = world.kind === 'company' || /\.(com|online)$/.test(fqdn)
    const person = { id: nextId(), ...(isOfCompany ? company : owner), ...contacts(world, fqdn) }
    if (startsWith(fqdn, 'prohibited')) person.is_locked = true
    if (startsWith(fqdn, 'unverified')) person.is_invalid = true
    // The marks above have to be set before this, because structured copies the person.
    all.set(fqdn, world.kind === 'cloud' ? structured(person, fqdn) : person)
  }
  return all.get(fqdn)!
}

/** Names whose hidden administrator the customer has proved to be. */
export const verifiedOwners = worldState(() => new Set<string>())
/**
 * Asked afresh on each call, so a name added to verifiedOwners shows its administrator from the
 * next listing on.
 */
const isHidden = (world: World, fqdn: string) => startsWith(fqdn, 'held') && !verifiedOwners(world).has(fqdn)

/**
 * Lists domains registered with us. The substitute for a hidden administrator has no id, and
 * administratorOf isn't called for it, so no record is made by listing it.
 */
export const personControls = (world: World): PersonControl[] =>
  [...domainTree(world).keys()]
    .filter((domain) => registrationOf(world, domain).is_our)
    .map(({ id, fqdn }) => ({
      id,
      fqdn: toUnicode(fqdn),
      person: isHidden(world, fqdn) ? { hash: '' } : administratorOf(world, fqdn),
    }))

/**
 * An unknown name gives an empty object, so callers read its facts as undefined rather than having
 * to test for the domain.
 */
function factsOf(world: World, name: string) {
  const domain = findByName(world, name)
  return domain ? registrationOf(world, domain) : {}
}

export const administratorHandlers = {
  loadPersonControls: (_, world) => personControls(world),
  validatePersonControl({ fqdn, values }, world) {
    const { series } = (values.identity_document ?? {}) as { series?: string }
    const invalid = { code: 'INVALID' }
    const person_attributes = {
      ...(factsOf(world, fqdn).inStopList && { stop_list: invalid }),
      ...(!String(values.security_email).includes('@') && { security_email: invalid }),
      ...(values.phones ? {} : { phones: invalid }),
      ...(values.emails ? {} : { emails: invalid }),
      // No region has this number.
      ...(series?.startsWith('00') && { identity_document: { series: [invalid] } }),
    }
    // An empty answer means that nothing was found wrong. A missing security_email counts as
    // invalid too, since String turns it into "undefined", which has no @.
    return Object.keys(person_attributes).length ? { person_attributes } : {}
  },
  updatePersonControl({ personIds, personParameters }, world) {
    const { emails, phones } = personParameters ?? {}
    // Writes into the stored records. Several domains can be edited in one request, as personIds
    // is a list; a field that wasn't sent stays as it was, and blank emails and phones without a
    // number are dropped.
    for (const { person } of personControls(world)) {
      if (!listOf(personIds).includes(String(person.id))) continue
      if (emails) person.emails = listOf(emails).filter(Boolean)
      if (phones) person.phones = (phones as PersonPhone[]).filter(({ number }) => number)
    }
    return {}
  },
  // Compares with false on purpose: for an unknown name our_ns is undefined, and such a name gets
  // no prohibition.
  getPersonUpdateProhibitions: ({ fqdnList }, world) =>
    Object.fromEntries(
      listOf(fqdnList)
        .filter((name) => factsOf(world, name).our_ns === false)
        .map((name) => [toKey(name), ['домен не делегирован на серверы регистратора']]),
    ),
} satisfies DomainHandlers
