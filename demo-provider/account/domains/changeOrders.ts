/** Orders to change the administrator of domains: the account's earlier ones, and how a new one is carried out. */
import { randomUUID } from 'node:crypto'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import type { ChangeAdministratorOrder, MakeChangeOrderRequest } from '@/service-definitions/vinta.v1'
import { moscowTime } from '../../server/dates'
import { startJob } from '../../server/jobs'
import { nextId, worldState, type World } from '../../server/world'
import { hasPortfolio } from '../hosting'
import { administrators } from './administrators'
import { toKey } from './registry'

type Seed = [names: string[], state: Partial<ChangeAdministratorOrder>]

function seeds(world: World): Seed[] {
  const { login } = world
  if (world.kind === 'cloud') return [[[`archive-${login}.su`], { completed: true }]]
  if (!hasPortfolio(world)) return []
  return [
    [[`studio-${login}.ru`, `пример-${login}.рф`], { expired: true }],
    [[`renew-${login}.ru`], { declined: true }],
    [[`gift-${login}.ru`], { completed: true }],
    [[`prohibited-${login}.ru`], { current_admin_pending: { token: randomUUID() } }],
    [[`unverified-${login}.com`], { new_admin_pending: { token: randomUUID() } }],
    [[`expired-${login}.ru`], { approved: true, application_form_link: randomUUID() }],
    [[`undelegated-${login}.ru`], { pending: true, application_form_link: randomUUID() }],
  ]
}

export const changeOrders = worldState((world) =>
  seeds(world).map(([fqdn, state], index, all): ChangeAdministratorOrder => ({
    id: nextId(),
    fqdn,
    created_at: moscowTime(Date.now() - (all.length - index) * 3 * 86_400_000),
    ...state,
  })),
)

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
  const identity_document = { type: document?.document_type, issued_by: document?.additional_info, ...document }
  return { ...common, ...person_name, person_type: 'PHYSICAL_PERSON', full_name, birthday, identity_document }
}

/** The statement arrives after two minutes, and a minute later the domains are the new administrator's. */
export function awaitStatement(world: World, order: ChangeAdministratorOrder) {
  function complete() {
    Object.assign(order, { approved: undefined, completed: true })
    const marks = { hash: randomUUID(), ...(world.kind === 'cloud' && { is_normalized: 1 as const }) }
    for (const name of order.fqdn)
      administrators(world).set(toKey(name), { id: nextId(), ...marks, ...toPerson(order) })
  }
  startJob(world, 120_000, () => {
    if (!order.pending) return
    Object.assign(order, { pending: undefined, approved: true })
    startJob(world, 60_000, complete)
  })
}
