/** Databases, accesses, roles and parameters inside the managed databases. */
import type { Service } from '@/service-definitions/cloud.v1'
import {
  MysqlServiceHttpClient,
  PostgresqlServiceHttpClient,
  type DatabaseEngine,
  type DatabaseParams,
  type PgRole,
} from '@/service-definitions/cloudDatabase.v1'
import { isDomainName, isIpInSubnet, isIpv4, isIpv4OrNetwork, isPrivateIpv4 } from '@/uikit/fields/validators'
import { isBlocked, isValidDescription, removeFrom } from '../cloud/account'
import { areValidParams, engineKeyOf } from '../cloud/databaseOffer'
import {
  databaseContents,
  isMysqlName,
  newMysqlDb,
  refuseMysqlPassword,
  refusePgDbName,
  refusePgPassword,
  refuseRoleName,
  type Contents,
} from '../cloud/databases'
import { announceService, findService, kindOf } from '../cloud/services'
import { implement, implementOpenPath, refuse, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { toolPage } from '../server/toolPage'
import type { World } from '../server/world'

type OfService = { service_id?: string }
/**
 * What a handler needs once its service is found. It is built anew for each call, but contents and
 * service are the stored objects, so changing them changes the world.
 */
interface Inside {
  service: Service
  contents: Contents
  world: World
  /** The entry of that name, else 404. */
  named<Entry extends { name: string }>(list: Entry[], name?: string): Entry
  call: Call
}

/**
 * A service without database contents gives 404 just like an unknown one. These failures come
 * before any refusal, as changing is built on reading.
 */
function enter({ service_id }: OfService, world: World, call: Call): Inside {
  const service = findService(world, service_id) ?? call.fail(404)
  const contents = databaseContents(world).get(service.id) ?? call.fail(404)
  // Fails instead of returning undefined, so callers can use the entry without a check.
  const named: Inside['named'] = (list, name) => list.find((entry) => entry.name === name) ?? call.fail(404)
  return { service, contents, world, named, call }
}

/**
 * Turns a function of the entered service into the request, world and call form that implement
 * takes. Used alone, it sets no condition on the service's state.
 */
const reading =
  <Request extends OfService, Reply>(answer: (inside: Inside, request: Request) => Reply) =>
  (request: Request, world: World, call: Call) =>
    answer(enter(request, world, call), request)

/** Refused unless the service is in one of these states. */
const changing = <Request extends OfService, Reply>(
  answer: (inside: Inside, request: Request) => Reply,
  statuses: Service['status'][] = ['RUNNING'],
) =>
  reading((inside, request: Request) => {
    const { service, world } = inside
    // The account and the manage flag come first, so a blocked account gets SERVICE_DISABLED
    // whatever state its service is in.
    if (isBlocked(world) || !service.manage_enabled) return refuse('SERVICE_DISABLED')
    // A restore leaves the status at RUNNING, so restoring needs its own test here.
    return service.restoring || !statuses.includes(service.status) ? refuse('INVALID_STATE') : answer(inside, request)
  })
/**
 * Parameters and remote access may also be changed while the service is stopped.
 */
const settled: Service['status'][] = ['RUNNING', 'STOPPED']

/**
 * Stored parameters lie over the defaults: defaults a=1 and b=2 with a stored b=5 give a=1 and
 * b=5. The service's configuration must still be among those of its kind and have an offer for its
 * engine, because neither lookup is checked.
 */
function configOf({ service, contents }: Inside) {
  const offer = kindOf(service).configurations.find(({ id }) => id === service.configuration_id)!
  const { param_default, param_config } = offer[engineKeyOf(service)]!
  return { config: { param: { ...param_default, ...contents.param }, param_default, param_config } }
}

/**
 * The handlers that both engines share. dbsOf picks the engine's own list out of the contents, and
 * it must return the stored list, since removeDb takes entries out of it.
 */
const commonHandlers = <Db extends { name: string; description?: string }>(
  engine: DatabaseEngine,
  dbsOf: (contents: Contents) => Db[],
) => ({
  getConfig: reading(configOf),
  setConfig: changing((inside, { param }: OfService & { param: DatabaseParams }) => {
    const { service, contents, world } = inside
    if (!areValidParams(engine, param)) return refuse('INVALID_CONFIG_PARAMS')
    // Replaces the earlier set, so a parameter left out now falls back to its default in configOf.
    contents.param = param
    // While RESTARTING, the service refuses everything that goes through changing. The callback
    // then sets RUNNING, also for a service that was stopped before.
    service.status = 'RESTARTING'
    announceService(world, service, 'status.updated')
    startJob(world, 10_000, () => {
      service.status = 'RUNNING'
      announceService(world, service, 'status.updated')
    })
    // The reply already holds the new parameters and does not wait for the restart.
    return configOf(inside)
  }, settled),
  getDbList: reading(({ contents }) => ({ db: dbsOf(contents) })),
  updateDb: reading(
    ({ contents, named }, { db_name, description }: OfService & { db_name: string; description: string }) => {
      if (!isValidDescription(description)) return refuse('INVALID_DESCRIPTION')
      const db = Object.assign(named(dbsOf(contents), db_name), { description })
      // Follows createDb of each engine: MySQL replies with the database, PostgreSQL with an empty
      // object.
      return engine === 'mysql' ? { db } : {}
    },
  ),
  removeDb: changing(({ contents, named }, { db_name }: OfService & { db_name?: string }) => {
    // A missing name ends in 404 inside named, before the list is touched.
    removeFrom(dbsOf(contents), named(dbsOf(contents), db_name))
    return {}
  }),
})

/**
 * An access has no id of its own; the database and the host together identify it. A database
 * without an access list gives 404 as well.
 */
function accessOf({ contents, named, call }: Inside, { db_name, host }: { db_name?: string; host?: string }) {
  const db = named(contents.mysqlDbs, db_name)
  return { db, access: db.access?.find((entry) => entry.host === host) ?? call.fail(404) }
}

const mysql = implement(MysqlServiceHttpClient, {
  ...commonHandlers('mysql', ({ mysqlDbs }) => mysqlDbs),
  createDb: changing(({ contents }, { db_name, password, description, save_pma_password }) => {
    if (!isMysqlName(db_name)) return refuse('INVALID_DB_NAME')
    if (contents.mysqlDbs.some(({ name }) => name === db_name)) return refuse('DB_ALREADY_EXISTS')
    if (!isValidDescription(description)) return refuse('INVALID_DESCRIPTION')
    const refused = refuseMysqlPassword(password)
    if (refused) return refuse(refused)
    const db = newMysqlDb(db_name, password, { description, pma_password_saved: save_pma_password })
    contents.mysqlDbs.push(db)
    return { db }
  }),
  createAccess: changing(({ contents, named }, { db_name, host, password, save_pma_password }) => {
    const db = named(contents.mysqlDbs, db_name)
    // A host is localhost, the % wildcard, an IPv4 address or a domain name; networks with a mask
    // are not among the choices.
    if (!['localhost', '%'].includes(host) && !isIpv4(host) && !isDomainName(host)) return refuse('INVALID_ACCESS_HOST')
    // Keeps the host unique within a database, which accessOf needs to find the right entry.
    if (db.access?.some((entry) => entry.host === host)) return refuse('ACCESS_ALREADY_EXISTS')
    const refused = refuseMysqlPassword(password)
    if (refused) return refuse(refused)
    const access = { host, password }
    db.access?.push(access)
    // The saved password mark belongs to the localhost access alone; an access from another host
    // leaves it as it is.
    if (host === 'localhost') db.pma_password_saved = save_pma_password
    return { access }
  }),
  changeAccessPassword: changing((inside, request) => {
    const { db, access } = accessOf(inside, request)
    const refused = refuseMysqlPassword(request.password)
    if (refused) return refuse(refused)
    access.password = request.password
    if (access.host === 'localhost') db.pma_password_saved = request.save_pma_password
    return { access }
  }),
  removeAccess: changing((inside, request) => {
    const { db, access } = accessOf(inside, request)
    // accessOf has just found the entry in this list, so the list exists.
    removeFrom(db.access!, access)
    return {}
  }),
})

/** Each parent exists, and none of them descends from the role itself. */
const canInherit = (roles: PgRole[], name: string, parents: string[] = []): boolean =>
  parents.every((parent) => {
    const role = roles.find((known) => known.name === parent)
    // Climbs through the stored parents. If b inherits from a, giving a the parent b is refused:
    // the climb from b reaches a. It ends only because stored roles hold no loop, a rule that this
    // check keeps for each new or updated role. No parents at all is fine.
    return !!role && parent !== name && canInherit(roles, name, role.parent_role)
  })

/**
 * Gives the refusal code or undefined, with the password judged before the parents.
 */
const refuseRole = (roles: PgRole[], { name, password = '', parent_role }: PgRole) =>
  refusePgPassword(password) ?? (canInherit(roles, name, parent_role) ? undefined : 'INVALID_PARENT_ROLE_LIST')

/**
 * Gives the first broken rule as a code, or undefined. The form is checked first, because the
 * later steps split and compare the addresses.
 */
function refuseSubnets(subnets: string[]) {
  if (!subnets.every(isIpv4OrNetwork)) return 'INVALID_SUBNET_ADDRESS'
  // An address without a mask counts as /32, a single host.
  const parts = subnets
    .map((subnet) => subnet.split('/'))
    .map(([address, bits = 32]) => ({ address, bits: Number(bits) }))
  if (parts.some(({ address }) => isPrivateIpv4(address))) return 'SUBNET_IS_PRIVATE'
  // Each entry is compared with those before it, on the shorter of the two masks, because two
  // networks overlap when they agree on that many bits. A /16 listed after a /24 that it contains
  // is thus compared on 16 bits and found.
  const overlapping = parts.find(({ address, bits }, index) =>
    parts.slice(0, index).some((other) => isIpInSubnet(address, other.address, Math.min(bits, other.bits))),
  )
  // The later entry of the pair decides the code: a single address after the /24 that holds it
  // gives IP_IS_IN_EXISTED_SUBNET, the reverse order gives SUBNET_IS_IN_EXISTED_SUBNET.
  return overlapping && (overlapping.bits === 32 ? 'IP_IS_IN_EXISTED_SUBNET' : 'SUBNET_IS_IN_EXISTED_SUBNET')
}

const postgresql = implement(PostgresqlServiceHttpClient, {
  ...commonHandlers('postgresql', ({ pgDbs }) => pgDbs),
  createDb: changing(({ contents }, { db_name, owner_name, description }) => {
    const refused = refusePgDbName(db_name)
    if (refused) return refuse(refused)
    if (contents.pgDbs.some(({ name }) => name === db_name)) return refuse('DB_ALREADY_EXISTS')
    if (!isValidDescription(description)) return refuse('INVALID_DESCRIPTION')
    // The owner has to be an existing role that is not predefined. removeRole keeps such owners in
    // place later.
    if (!contents.roles.some(({ name, predefined }) => name === owner_name && !predefined)) return refuse('_')
    contents.pgDbs.push({ name: db_name, owner: owner_name, description, size: '7864320' })
    return {}
  }),
  getRoleList: reading(({ contents }) => ({ role: contents.roles })),
  createRole: changing(({ contents: { roles } }, { role_name, password, parent_role }) => {
    const role = { name: role_name, password, parent_role }
    const isTaken = roles.some(({ name }) => name === role_name)
    // Name rules come first, then duplicates, then password and parents. The role is not in the
    // list yet, so naming itself as a parent is refused too.
    const refused = refuseRoleName(role_name) ?? (isTaken ? 'ROLE_ALREADY_EXISTS' : refuseRole(roles, role))
    if (refused) return refuse(refused)
    roles.push(role)
    return {}
  }),
  updateRole: changing(({ contents: { roles }, named }, { role_name, password, parent_role }) => {
    const role = named(roles, role_name)
    const refused = refuseRole(roles, { name: role_name, password, parent_role })
    if (refused) return refuse(refused)
    // Changes the stored role in place, after the checks. A parent_role left out is written as
    // undefined and so clears the parents.
    Object.assign(role, { password, parent_role })
    return {}
  }),
  removeRole: changing(({ contents: { roles, pgDbs }, named }, { role_name }) => {
    const role = named(roles, role_name)
    if (role.predefined) return refuse('ROLE_IS_PREDEFINED')
    // Databases refer to their owner by name, so removing the role would leave them with an owner
    // that does not exist.
    if (pgDbs.some(({ owner }) => owner === role_name)) return refuse('ROLE_IS_DB_OWNER')
    removeFrom(roles, role)
    // Parents are stored as names too. A leftover name would make canInherit fail for the roles
    // that still list it, and their next update would be refused.
    for (const { parent_role = [] } of roles) removeFrom(parent_role, role.name)
    return { success: true }
  }),
  getRemoteAccess: reading(({ contents }) => ({ state: { subnet_address: contents.subnets } })),
  updateRemoteAccess: changing(({ contents }, { subnet_address }) => {
    // The new list replaces the old one, so its entries are compared with each other and not with
    // the stored subnets.
    const refused = refuseSubnets(subnet_address)
    if (refused) return refuse(refused)
    contents.subnets = subnet_address
    return { state: { subnet_address } }
  }, settled),
})

/**
 * Adminer's path is registered for GET and POST, phpMyAdmin's for GET alone.
 */
export default [
  ...mysql,
  ...postgresql,
  ...implementOpenPath('GET', '/servers/{server}/phpMyAdmin/', toolPage('phpMyAdmin')),
  ...['GET', 'POST'].flatMap((method) => implementOpenPath(method, '/servers/{server}/adminer/', toolPage('Adminer'))),
]
