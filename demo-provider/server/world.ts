/** Each login is a world of its own: nothing that happens in `demo` is seen in `demo7`. */

export const accountKinds = {
  demo: 'paid hosting and cloud, every section, linked accounts',
  free: 'free hosting',
  cloud: 'cloud plan, no hosting',
  blocked: 'blocked for lack of money',
  creating: 'being created, ready after a minute',
  moving: 'being moved to another server, done after a minute',
  recovery: 'deleted data is being restored',
  trouble: "every warning at once: the customer's address is blocked, money runs out, restrictions everywhere",
  newbie: 'has accepted neither agreement nor offer',
  noemail: 'free hosting without an e-mail address',
  expired: 'password expired, a new one is taken at once',
  expiredmail: 'password expired, a new one is confirmed by e-mail',
  sms: 'second factor by SMS',
  email: 'second factor by e-mail',
  totp: 'second factor by an authenticator app',
  deleted: 'deleted',
  maintenance: 'closed for maintenance',
  banned: 'may not sign in from this address',
  agency: '300 sites, some with 30 domains',
  company: 'an organisation whose requisites lack the OGRN, with nine extra e-mail addresses',
  startup: 'cloud plan, in debt, running on a promised payment',
  abroad: 'a customer in Germany',
  databases: 'five cloud databases, the most that an account may have',
  freedays: 'has free days left, and is offered a cloud database for one rouble',
  developer: 'a developer and Kubernetes tester, who gets the New Year quest at any address with ?new-year-2027',
  short: 'has too little money for a cluster, until it pays',
} as const
export type AccountKind = keyof typeof accountKinds

export interface World {
  /** As typed at the sign-in: the kind and perhaps a number. */
  readonly login: string
  readonly kind: AccountKind
  /** The number behind the kind; accounts with the same one are neighbours and may be linked. */
  readonly copy: string
  /** The customer's id. */
  readonly id: number
  readonly slots: Map<object, unknown>
}

const worlds = new Map<string, World>()
const kinds = Object.keys(accountKinds)
const pattern = new RegExp(`^(${kinds.join('|')})(\\d{0,9})$`)

/** The world of a login, made when it is first asked for; absent for a login that the provider does not know. */
export function worldOf(login: string): World | undefined {
  const found = worlds.get(login)
  if (found) return found
  const [, kind, copy = ''] = pattern.exec(login) ?? []
  if (!kind) return undefined
  const id = 100_000 + kinds.indexOf(kind) + Number(copy) * 100
  const world: World = { login, kind: kind as AccountKind, copy, id, slots: new Map() }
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
