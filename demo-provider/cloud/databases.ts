/** What lives inside the managed databases, and the rules that both engines keep. */
import { randomUUID } from 'node:crypto'
import type { Service, ServiceConfiguration } from '@/service-definitions/cloud.v1'
import type { DatabaseEngineInfo, DatabaseParams, MysqlDb, PgDb, PgRole } from '@/service-definitions/cloudDatabase.v1'
import { nextId, worldState, type World } from '../server/world'
import { engineKeyOf } from './databaseOffer'
import type { Fields } from './listLanguage'

/**
 * Holds the lists of both engines, so one map serves them all and a database leaves the other
 * engine's lists empty.
 */
export interface Contents {
  /** The parameters that differ from the configuration's own. */
  param: DatabaseParams
  mysqlDbs: MysqlDb[]
  pgDbs: PgDb[]
  roles: PgRole[]
  subnets: string[]
}
/** By the service's id. */
export const databaseContents = worldState(() => new Map<string, Contents>())

/**
 * The result can be undefined, which is why databaseFields reads it with optional steps.
 */
export const engineInfoOf = (service: Service) => service[engineKeyOf(service)]

/**
 * Copies just the three resources, leaving the version and parameters of the configuration behind.
 */
function resourcesOf(configuration: ServiceConfiguration) {
  const { cpu_count, memory, disk_size } = configuration[engineKeyOf(configuration)]!
  return { cpu_count, memory, disk_size }
}

/** The own part of a database's record. */
export function newDatabase(
  world: World,
  configuration: ServiceConfiguration,
  contents: Partial<Contents>,
  facts: DatabaseEngineInfo = {},
): Partial<Service> {
  // The id is made here because the contents are filed under it at once. The caller has to keep
  // the returned id, or the contents can no longer be found.
  const [id, number] = [randomUUID(), nextId()]
  const key = engineKeyOf(configuration)
  // Fresh lists are made for each database, and the given contents replace those they name.
  databaseContents(world).set(id, { param: {}, mysqlDbs: [], pgDbs: [], roles: [], subnets: [], ...contents })
  // The remainder keeps the last part of both addresses between 20 and 219: number 205 gives 25.
  // Facts come last and may replace any of these values.
  const info: DatabaseEngineInfo = {
    configuration: resourcesOf(configuration),
    disk_used: String(1_900 * 2 ** 20),
    host: `db${number}.db.zorun.example`,
    address_info: {
      public: [{ ip: `203.0.113.${(number % 200) + 20}` }],
      private: [{ ip: `10.16.0.${(number % 200) + 20}` }],
    },
    ...(key.startsWith('mysql')
      ? { port: 3306, pma_url: `/servers/db${number}/phpMyAdmin` }
      : { port: 5432, webui_url: `/servers/db${number}/adminer` }),
    ...facts,
  }
  return { id, monitorable_resources: [randomUUID()], [key]: info }
}

/**
 * Replaces the resources alone, so host, addresses and contents survive a change of size. The
 * service must already have an engine record.
 */
export const resizeDatabase = (service: Service, configuration: ServiceConfiguration) =>
  void (engineInfoOf(service)!.configuration = resourcesOf(configuration))

/**
 * What a list query can ask of a database beyond the plain fields. A field may give several
 * values, as ip does with the public addresses before the private ones.
 */
export const databaseFields: Fields<Service> = {
  ip(service) {
    const { public: outer = [], private: inner = [] } = engineInfoOf(service)?.address_info ?? {}
    return [...outer, ...inner].map(({ ip }) => ip)
  },
  'postgresql14.host': (service) => service.postgresql14?.host,
  'postgresql15.host': (service) => service.postgresql15?.host,
  'postgresql164.host': (service) => service.postgresql164?.host,
}

/**
 * Up to 32 characters, starting with a letter or digit, with hyphens allowed inside: "shop-db"
 * passes here but fails the PostgreSQL rule, which has no hyphens and allows 63.
 */
export const isMysqlName = (name: string) => /^[a-z\d][\w-]{0,31}$/i.test(name)
const isPgName = (name: string) => /^[a-z_]\w{0,62}$/i.test(name)
/**
 * Matches whole names, except that anything starting with pg_ is reserved. So "template1" is
 * refused and "postgres2" is not.
 */
const isReservedPgName = (name: string) => /^(postgres|template[01]|public|pg_.*)$/i.test(name)

/**
 * Takes 6 to 30 printable ASCII characters, without spaces.
 */
const isValidPassword = (password: string) => /^[!-~]{6,30}$/.test(password)
/**
 * Looks at the beginning in any case, so "Password2024" counts as weak too.
 */
const isWeakPassword = (password: string) => /^(qwerty|password|123456)/i.test(password)

/**
 * The form is checked before the weakness: "12345" is too short and invalid, while "qwerty" is
 * long enough and reported as blacklisted.
 */
export function refuseMysqlPassword(password: string) {
  if (!isValidPassword(password)) return 'INVALID_ACCESS_PASSWORD'
  return isWeakPassword(password) ? 'BLACKLISTED_ACCESS_PASSWORD' : undefined
}
/**
 * Keeps the same rules as for MySQL but answers with the codes of the other engine.
 */
export function refusePgPassword(password: string) {
  if (!isValidPassword(password)) return 'INVALID_PASSWORD'
  return isWeakPassword(password) ? 'BLACKLISTED_PASSWORD' : undefined
}

/**
 * The form comes first, so a reserved code implies a name that is otherwise well formed.
 */
export function refusePgDbName(name: string) {
  if (!isPgName(name)) return 'INVALID_DB_NAME'
  return isReservedPgName(name) ? 'DB_NAME_IS_RESERVED' : undefined
}
export function refuseRoleName(name: string) {
  if (!isPgName(name)) return 'INVALID_ROLE_NAME'
  return isReservedPgName(name) ? 'ROLE_NAME_IS_RESERVED' : undefined
}

/**
 * Access starts with localhost and the given password; an access list among the facts replaces it,
 * and the password argument then has no effect.
 */
export const newMysqlDb = (name: string, password: string, facts: Partial<MysqlDb> = {}): MysqlDb => ({
  name,
  description: '',
  size: '0',
  access: [{ host: 'localhost', password }],
  pma_password_saved: true,
  ...facts,
})
