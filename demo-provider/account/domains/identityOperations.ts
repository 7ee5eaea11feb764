/** Confirmations through the state's portal: whoever needs one opens an operation, and says what confirming it does. */
import { randomUUID } from 'node:crypto'
import type { DomainPerson } from '@/service-definitions/domainPersons'
import { worldState, type World } from '../../server/world'
import { personControls } from './administrators'
import type { Outcome } from './portalAccounts'
import { toKey } from './registry'

interface Purpose {
  name: 'bind' | 'register' | 'update' | 'renew' | 'handover'
  /** A new domain has none yet. */
  administrator?: DomainPerson
  domains: string[]
  renewFqdn?: string
  /** False once its order is cancelled. */
  isWanted?: () => boolean
  /** Gets the person or organisation as the portal has told of them. */
  apply: (signatory: DomainPerson) => void
}

export interface IdentityOperation extends Purpose {
  /** The `state` of the person's own sign-in. On behalf of an organisation its number in the list follows behind a dot. */
  state: string
  /** The one in force. */
  signIn?: { state: string; code: string; outcome: Outcome }
  /** Code → how often its data were asked for. */
  reads: Map<string, number>
  isApproved?: boolean
}

export const identityOperations = worldState(() => new Map<string, IdentityOperation>())

/** Gives its token. */
export function openOperation(world: World, purpose: Purpose, token: string = randomUUID()) {
  identityOperations(world).set(token, { ...purpose, state: randomUUID(), reads: new Map() })
  return token
}

const recordsOf = (world: World, { hash }: DomainPerson) =>
  personControls(world).filter(({ person }) => person.hash === hash)

export const domainsOfAdministrator = (world: World, administrator: DomainPerson) =>
  recordsOf(world, administrator).map(({ fqdn }) => toKey(fqdn))

export function confirmAdministrator(world: World, administrator: DomainPerson, newData?: DomainPerson) {
  for (const { person } of recordsOf(world, administrator)) Object.assign(person, newData, { is_esia_confirmed: true })
}
