/** Who can sign in at the state's portal, and what else can happen there. */
import type { DomainPerson } from '@/service-definitions/domainPersons'
import type { OrgInfo, UserInfo } from '@/service-definitions/esiaProtected'
import { company, owner } from './administrators'

/** With the titles of the portal's buttons. */
export const outcomes = {
  own: 'Администратор',
  organisations: 'Администратор с организациями',
  stranger: 'Другой человек',
  'other-organisations': 'Человек с чужими организациями',
  'no-inn': 'Организация без ИНН',
  unverified: 'Неподтверждённая учётная запись',
  failed: 'Сбой при получении данных',
  limited: 'Лимит попыток',
  endless: 'Данные не приходят',
  revoked: 'Срок операции истёк',
} as const
export type Outcome = keyof typeof outcomes
/**
 * Object.hasOwn keeps inherited names such as `toString` from passing as outcomes, which a plain
 * `in` would let through.
 */
export const toOutcome = (name = '') => (Object.hasOwn(outcomes, name) ? (name as Outcome) : undefined)

/** Newer than what the registrar holds, so that an update shows. */
const [city, street] = ['Санкт-Петербург', 'ул. Садовая']
/**
 * Shared with toAdministrator, so the address the portal tells of and the one the registrar then
 * stores agree.
 */
const place = { country_code: 'RU', postal_code: '191023', house: '14' }
const address = { ...place, address_str: `${city}, ${street}` }
const contacts = { phone: { number: '+79215550142' }, email: 'klimova@mail.example' }

/**
 * Takes both forms in which a person may be kept: one `full_name` or separate name parts, one
 * `identifier` or a series and number. `4509 112233` as identifier is passed on as it is.
 */
export function toUserInfo(person: DomainPerson): UserInfo {
  const { identifier, series, number, issued_by, issue_date } = person.identity_document ?? {}
  return {
    fio: person.full_name ?? [person.last_name, person.first_name, person.middle_name].join(' '),
    birthday: person.birthday,
    inn: '780212345678',
    document: identifier ?? `${series} ${number}`,
    identity_document: { type: 'RU_PASSPORT', series, number, issued_by, issue_date, issue_id: '780-007' },
    address,
    ...contacts,
  }
}

export const toOrgInfo = ({ company_name, taxpayer_number, kpp_number }: DomainPerson): OrgInfo => ({
  name: company_name,
  inn: taxpayer_number,
  kpp: kpp_number,
  type: 'LEGAL',
  legal_address: address,
  ...contacts,
})

/**
 * Overriding the hash is essential: records are matched to a person by it, and with the owner's
 * hash the stranger would pass for him.
 */
const stranger: DomainPerson = {
  ...owner,
  hash: 'sokolov',
  full_name: 'Соколов Игорь Петрович',
  international_name: 'Sokolov Igor Petrovich',
  identity_document: { identifier: '4509 112233' },
}
const otherCompany = toOrgInfo({
  company_name: 'ООО "Василёк"',
  taxpayer_number: '7707654328',
  kpp_number: '770701001',
})
/**
 * Has the same INN as toUserInfo gives, as a sole trader and the person behind it share one.
 */
const soleTrader: OrgInfo = { name: 'ИП Климова Вера Андреевна', inn: '780212345678', type: 'BUSINESS' }

/** The registrar's record of one who has signed in, for himself or for an organisation. */
export function toAdministrator(person: UserInfo, org?: OrgInfo): DomainPerson {
  const post_address = {
    ...place,
    ...{ region: city, city, street },
    ...{ area: city, locality: city, additional_info: `${street}, д. ${place.house}` },
  }
  const reach = {
    post_address,
    security_email: contacts.email,
    sms_security_phone: { country_code: 'RU', ...contacts.phone },
  }
  // The portal's data carry no hash, so the person is recognised by his full name; anybody who is
  // not the stranger is taken for the owner.
  const human = person.fio === stranger.full_name ? stranger : owner
  if (!org) return { ...human, ...reach }
  // The suffix keeps the trader's records apart from those the same human holds privately.
  if (org.type === 'BUSINESS') return { ...human, ...reach, hash: `${human.hash}-trader`, taxpayer_number: org.inn }
  // The known company is recognised by name and keeps its stored record, hash included; only
  // address and contacts are renewed.
  if (org.name === company.company_name) return { ...company, ...reach }
  const names = { company_name: org.name, taxpayer_number: org.inn, kpp_number: org.kpp }
  // Any other organisation has no record to start from, so its INN serves as the hash, and signing
  // in for it again leads to the same administrator.
  return { hash: org.inn, person_type: 'LEGAL_ENTITY', legal_address: post_address, ...names, ...reach }
}

/** The account at the portal. An organisation that holds domains has its director sign in. */
export function accountOf(outcome: Outcome, administrator: DomainPerson = owner) {
  const isCompany = Boolean(administrator.company_name)
  const own = toOrgInfo(isCompany ? administrator : company)
  // Outcomes not listed here get an empty list at the end, so their person can sign in only for
  // himself.
  const orgs: Partial<Record<Outcome, OrgInfo[]>> = {
    own: isCompany ? [own] : [],
    organisations: [own, otherCompany, soleTrader],
    'other-organisations': [otherCompany],
    'no-inn': [{ ...own, inn: undefined }],
  }
  const isStranger = outcome === 'stranger' || outcome === 'other-organisations'
  // A company can't sign in itself, so the owner appears as its director; a private administrator
  // appears as himself.
  return { person: toUserInfo(isStranger ? stranger : isCompany ? owner : administrator), orgs: orgs[outcome] ?? [] }
}
