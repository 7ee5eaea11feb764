/** Accounts that one customer has gathered: he switches between them without signing in again. */
import type { MultiAccountRecord } from '@/service-definitions/customer.v1'
import { briefRecord, money } from './customer'
import { worldOf, worldState, type AccountKind, type World } from '../server/world'

export interface LinkedAccount {
  login: string
  name: string
  /** In one billing group: paid for from the same pocket, never linked or unlinked by the customer. */
  isBilling?: boolean
  isPasswordChanged?: boolean
}

/** Kept with the account that the customer signed in to. `demo7` is linked to `cloud7`, `free7` … */
const groups = worldState<LinkedAccount[]>((world) => {
  const neighbour = (kind: AccountKind, name: string, more?: Partial<LinkedAccount>) => ({
    login: kind + world.copy,
    name,
    ...more,
  })
  if (world.kind !== 'demo') return []
  return [
    neighbour('cloud', 'Магазин в облаке', { isBilling: true }),
    neighbour('free', 'Черновики'),
    neighbour('blocked', 'Старый блог'),
    neighbour('sms', 'Сайт клиента', { isPasswordChanged: true }),
    neighbour('deleted', ''),
    neighbour('startup', 'Тестовый стенд'),
    neighbour('abroad', 'Filiale Berlin'),
  ]
})

const own = worldState<LinkedAccount>(({ login }) => ({ login, name: '' }))

/** Every account that a session may switch to, the one it began with included. */
export function groupOf(signedInAs: string): LinkedAccount[] {
  const world = worldOf(signedInAs)
  return world ? [own(world), ...groups(world)] : []
}
export const linkedAccounts = (world: World) => groups(world)

const serviceTypes = { free: 'FREE_HOSTING', cloud: 'VPS' } as Partial<
  Record<string, MultiAccountRecord['service_type']>
>

export function describeLinked({ login, name, isPasswordChanged }: LinkedAccount, primary: string): MultiAccountRecord {
  const world = worldOf(login)!
  const record = briefRecord(world)
  return {
    customer_id: world.id,
    customer_login: login,
    name,
    country: record.country.toUpperCase(),
    service_type: serviceTypes[record.plan.group] ?? 'VIRTUAL_HOSTING',
    is_primary: login === primary,
    plan_name: record.plan.name,
    balance: money(world).balance,
    promised_pay: money(world).promised,
    is_deleted: world.kind === 'deleted',
    is_blocked: Boolean(record.blocked),
    is_password_changed: Boolean(isPasswordChanged),
    billing_customer_id: world.id,
    is_registration_complete: record.isRegistrationComplete,
  }
}
