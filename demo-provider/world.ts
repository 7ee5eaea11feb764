/** Each login is a world of its own: nothing that happens in `demo` is seen in `demo7`. */

export const accountKinds = [
  'demo',
  'free',
  'cloud',
  'blocked',
  'creating',
  'moving',
  'expired',
  'sms',
  'email',
  'totp',
  'deleted',
  'maintenance',
] as const
export type AccountKind = (typeof accountKinds)[number]

export interface World {
  /** As typed at the sign-in: the kind and perhaps a number. */
  readonly login: string
  readonly kind: AccountKind
  /** The customer's id. */
  readonly id: number
  readonly slots: Map<object, unknown>
}

const worlds = new Map<string, World>()
const pattern = new RegExp(`^(${accountKinds.join('|')})(\\d{0,9})$`)

/** The world of a login, made when it is first asked for; absent for a login that the provider does not know. */
export function worldOf(login: string): World | undefined {
  const found = worlds.get(login)
  if (found) return found
  const [, kind, number] = pattern.exec(login) ?? []
  if (!kind) return undefined
  const id = 100_000 + accountKinds.indexOf(kind as AccountKind) * 1_000 + (Number(number) % 1_000)
  const world: World = { login, kind: kind as AccountKind, id, slots: new Map() }
  worlds.set(login, world)
  return world
}

/** Back to the state in which the account was made; its sessions end with it. */
export const resetWorld = (login: string) => worlds.delete(login)
export const allWorlds = () => [...worlds.values()]

/**
 * A package's own part of every world, made on first use:
 * `const accounts = worldState((world) => [{ id: 1, login: `${world.login}_site` }])`, then `accounts(world).push(…)`.
 */
export function worldState<T>(create: (world: World) => T): (world: World) => T {
  const slot = {}
  return (world) => {
    if (!world.slots.has(slot)) world.slots.set(slot, create(world))
    return world.slots.get(slot) as T
  }
}

let lastId = 5_000
/** Ids for whatever the customer makes. */
export const nextId = () => ++lastId
