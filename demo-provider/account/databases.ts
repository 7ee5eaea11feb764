/** The MySQL databases of a hosting account. */
import { worldState, type World } from '../server/world'
import { customer, customerFacts } from './customer'

export interface HostedDatabase {
  name: string
  comment: string
  /** In bytes. */
  size: number
  /** Passwords by host. */
  accesses: Map<string, string>
  /** The password of "localhost" may be handed out. */
  isPasswordSaved: boolean
  /** When the customer made it, if he did: backups from before don't hold it. */
  madeAt?: number
}

const megabyte = 1024 ** 2
/** The password of every access that an account starts with. */
const firstPassword = 'Qwerty-2026'

export const databases = worldState((world): HostedDatabase[] => {
  const { plan, usage } = customer(world)
  const database = (suffix: string, share: number, comment: string, hosts: string[], isPasswordSaved = false) => ({
    name: `${world.login}_${suffix}`,
    comment,
    size: Math.round(usage.mysqlSize * share * megabyte),
    accesses: new Map(hosts.map((host) => [host, firstPassword])),
    isPasswordSaved,
  })
  if (plan.group === 'cloud') return []
  if (plan.group === 'free') return [database('site', 1, '', ['localhost'], true)]
  return [
    database('shop', 0.6, 'Интернет-магазин', ['localhost', '%'], true),
    database('blog', 0.25, 'Блог', ['localhost']),
    database('crm', 0.1, 'Заявки и клиенты', ['localhost', '2001:db8::17', 'office.example'], true),
    database('stat', 0.05, 'Только для внешних отчётов', ['198.51.100.40']),
    database('test', 0, '', ['localhost']),
  ]
})

customerFacts((world) => {
  const all = databases(world)
  const mysqlSize = Math.round(all.reduce((sum, { size }) => sum + size, 0) / megabyte)
  const usage = { mysql: all.length, mysqlSize }
  if (world.kind !== 'trouble') return { usage }
  const limit = customer(world).plan.mysqlQuota
  return { usage, userNotice: { mysqlOversize: mysqlSize > limit ? { current: mysqlSize, limit } : undefined } }
})

export const findDatabase = (world: World, name: string) => databases(world).find((known) => known.name === name)

export function passwordFault(password: string, name: string) {
  if (!/^[!-~\s]{6,30}$/.test(password)) return 'INVALID_PASSWORD'
  if (![/[a-z]/, /[A-Z]/, /[^a-z]/i].every((kind) => kind.test(password))) return 'PASSWORD_TOO_WEAK'
  const parts = name.toLowerCase().split('_')
  const repeatsName = parts.some((part) => part.length > 3 && password.toLowerCase().includes(part))
  return repeatsName ? 'INVALID_SEQUENCE_IN_PASSWORD' : undefined
}

/** `name` has the login before it. Answers with the database, or with the code of its refusal. */
export function addDatabase(world: World, name: string, password: string, comment = '', isPasswordSaved = false) {
  if (!new RegExp(`^${world.login}_\\w+$`).test(name) || name.length > 16) return 'INVALID_DB_NAME'
  if (findDatabase(world, name)) return 'DB_ALREADY_EXISTS'
  if (databases(world).length >= (customer(world).plan.mysql ?? Infinity)) return 'DB_LIMIT_EXCEEDED'
  if (comment.length > 255) return 'INVALID_COMMENT'
  const fault = passwordFault(password, name)
  if (fault) return fault
  const accesses = new Map([['localhost', password]])
  const database = { name, comment, size: 0, accesses, isPasswordSaved, madeAt: Date.now() }
  databases(world).push(database)
  return database
}
