/** Orders to change the administrator of domains: the account's earlier ones, and how a new one is carried out. */
import { randomUUID } from 'node:crypto'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import type {
  ChangeAdministratorOrder,
  MakeChangeOrderRequest,
  PhysicalAdministrator,
} from '@/service-definitions/vinta.v1'
import { dayMs, moscowTime } from '../../server/dates'
import { startJob } from '../../server/jobs'
import { nextId, worldState, type World } from '../../server/world'
import { hasPortfolio } from '../hosting'
import { administratorOf, administrators } from './administrators'
import { openOperation } from './identityOperations'
import { toKey } from './registry'

/**
 * Seeds the account's earlier orders and carries an order through its stages. The stage is told by
 * which field is set: new_admin_pending leads to current_admin_pending, and that one or pending
 * leads to approved, then completed. The last step replaces the entries in administrators with
 * persons that toPerson makes from the order. awaitStatement and awaitNewAdministrator look at the
 * stage again when their time is up, so an order that has left it meanwhile isn't moved.
 */
type Seed = [names: string[], state: Partial<ChangeAdministratorOrder>]

/** Takes over every domain that is handed over through the state's portal. */
const successor: PhysicalAdministrator = {
  person_name: { last_name: 'Орлов', first_name: 'Павел', middle_name: 'Ильич' },
  birthday: '1991-11-02',
  identity_document: {
    document_type: 'RF_PASSPORT',
    series: '4515',
    number: '778899',
    issued_by: 'ГУ МВД России по г. Москве',
    issue_id: '770-012',
    issue_date: '2016-02-09',
  },
  contacts: {
    post_address: {
      country_code: 'RU',
      postal_code: '101000',
      region: 'Москва',
      city: 'Москва',
      street: 'ул. Мясницкая',
      house: '12',
      building: '2',
      flat: '31',
    },
    administrative_phone: { country_code: 'RU', number: '+79165550177' },
    administrative_email: 'orlov@mail.example',
  },
}

/**
 * One order for nearly each stage, so that the panel has them all to show. A cloud account has a
 * single completed order, and an account without a portfolio has none.
 */
function seeds(world: World): Seed[] {
  const { login } = world
  if (world.kind === 'cloud') return [[[`archive-${login}.su`], { completed: true }]]
  if (!hasPortfolio(world)) return []
  return [
    [[`studio-${login}.ru`, `пример-${login}.рф`], { expired: true }],
    [[`renew-${login}.ru`], { declined: true }],
    [[`gift-${login}.ru`], { completed: true }],
    [[`prohibited-${login}.ru`], { current_admin_pending: {} }],
    [[`unverified-${login}.com`], { new_admin_pending: { token: randomUUID() } }],
    [[`expired-${login}.ru`], { approved: true, application_form_link: randomUUID() }],
    [[`undelegated-${login}.ru`], { pending: true, application_form_link: randomUUID() }],
  ]
}

export const changeOrders = worldState((world) =>
  seeds(world).map(([fqdn, state], index, all) => {
    // Oldest first, three days apart: of seven orders the first is 21 days old and the last three.
    const created_at = moscowTime(Date.now() - (all.length - index) * 3 * dayMs)
    const order: ChangeAdministratorOrder = { id: nextId(), fqdn, created_at, ...state }
    // The seed holds just an empty object for this stage; awaitHandover opens the operation and
    // puts in the token.
    if (order.current_admin_pending) awaitHandover(world, order)
    return order
  }),
)

/**
 * Turns the order's form into the record that administrators keeps. It needs a physical_person or
 * a legal_entity, as the contacts are read from one of them; missing contacts leave the fields
 * undefined.
 */
function toPerson({ physical_person, legal_entity }: MakeChangeOrderRequest): DomainPerson {
  const { contacts = {}, taxpayer_number } = physical_person ?? legal_entity!
  const common = {
    taxpayer_number,
    security_email: contacts.administrative_email,
    sms_security_phone: contacts.administrative_phone,
    emails: contacts.email,
    phones: contacts.phone,
    post_address: contacts.post_address,
    international_post_address: contacts.international_post_address,
  }
  if (legal_entity) {
    const { full_name: company_name, kpp_number, legal_address } = legal_entity
    return { ...common, person_type: 'LEGAL_ENTITY', company_name, kpp_number, legal_address }
  }
  const { full_name, person_name, birthday, identity_document: document } = physical_person!
  // The document is spread last, so an issued_by of its own wins over additional_info.
  // document_type is repeated as type, the name that the record uses.
  const identity_document = { type: document?.document_type, issued_by: document?.additional_info, ...document }
  return { ...common, ...person_name, person_type: 'PHYSICAL_PERSON', full_name, birthday, identity_document }
}

/** A minute after its approval the domains are the new administrator's. */
function approve(world: World, order: ChangeAdministratorOrder) {
  // Clears both waiting stages in the same step, so that the order doesn't appear to wait and to
  // be approved at once.
  Object.assign(order, { pending: undefined, current_admin_pending: undefined, approved: true })
  startJob(world, 60_000, () => {
    Object.assign(order, { approved: undefined, completed: true })
    // One hash for the whole order marks its domains as having the same person, while each domain
    // gets an id of its own below.
    const marks = { hash: randomUUID(), ...(world.kind === 'cloud' && { is_normalized: 1 as const }) }
    // Sets a whole new record instead of editing the old one, so marks such as is_locked or
    // is_invalid don't pass to the new administrator.
    for (const name of order.fqdn)
      administrators(world).set(toKey(name), { id: nextId(), ...marks, ...toPerson(order) })
  })
}

/** The statement arrives after two minutes. */
export const awaitStatement = (world: World, order: ChangeAdministratorOrder) =>
  startJob(world, 120_000, () => order.pending && approve(world, order))

/** The new administrator follows his link after a minute. */
export const awaitNewAdministrator = (world: World, order: ChangeAdministratorOrder) =>
  startJob(world, 60_000, () => order.new_admin_pending && awaitHandover(world, order))

function awaitHandover(world: World, order: ChangeAdministratorOrder) {
  const domains = order.fqdn.map(toKey)
  // The operation is opened in the name of the first domain's present administrator and covers all
  // domains of the order. It has to come before the assignment below, which needs its token.
  const token = openOperation(world, {
    name: 'handover',
    administrator: administratorOf(world, domains[0]!),
    domains,
    // Asked through a function, so the answer reflects a cancellation made after the operation was
    // opened.
    isWanted: () => !order.canceled,
    apply: () => approve(world, order),
  })
  // Puts the successor into the order now, because approve later reads the new person from there
  // through toPerson.
  Object.assign(order, { new_admin_pending: undefined, current_admin_pending: { token }, physical_person: successor })
}
