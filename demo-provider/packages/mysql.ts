/*
 * Manages hosted databases through two interfaces over the same records: the newer service and the
 * older panel's client. Both look databases up by name and change the found object in place, so an
 * edit made through one shows in the other. They differ in how they refuse: the service uses named
 * codes or a 404, the panel an error number with a Russian message. Load and size statistics are
 * computed from the database's size, not measured. Two further routes show a phpMyAdmin page.
 */
import { isIP } from 'node:net'
import { LegacyMysqlClient, type MysqlLoadFigures, type MysqlPoint } from '@/service-definitions/mysql.legacy'
import { MysqlServiceHttpClient, type MysqlDatabase } from '@/service-definitions/mysql.v1'
import { customer } from '../account/customer'
import { addDatabase, databases, findDatabase, passwordFault, type HostedDatabase } from '../account/databases'
import { day, moscowTime } from '../server/dates'
import { implement, implementOpenPath, refuse, type Call } from '../server/implement'
import { toolPage } from '../server/toolPage'
import type { World } from '../server/world'

/**
 * Only the hosts leave the access map, never the passwords it holds as values. An empty comment
 * and a zero size are left out of the reply.
 */
const toRecord = ({ name, comment, size, accesses }: HostedDatabase): MysqlDatabase => ({
  name,
  comment: comment || undefined,
  size: size || undefined,
  access: { host: [...accesses.keys()] },
})

const known = (world: World, name: string, call: Call) => findDatabase(world, name) ?? call.fail(404)
/**
 * Accepts an IP address, localhost, a lone % or a dotted name: db.example passes, while a bare db
 * does not.
 */
const isHost = (host: string) => isIP(host) > 0 || /^(localhost|%|([\w-]+\.)+[a-z][a-z\d-]+)$/i.test(host)
/**
 * Yields a password only for localhost, and only while saving is allowed. The map holds it either
 * way; the flag decides whether it may be shown.
 */
const savedPassword = ({ isPasswordSaved, accesses }: HostedDatabase) =>
  isPasswordSaved ? accesses.get('localhost') : undefined

function drop(world: World, database: HostedDatabase) {
  // Edits the shared list in place. The database must come from that list, since an index of -1
  // would make splice remove the last entry.
  databases(world).splice(databases(world).indexOf(database), 1)
  return {}
}

const service = implement(MysqlServiceHttpClient, {
  getList: (_, world) => ({
    database: databases(world).map(toRecord),
    server_version: world.kind === 'agency' ? '8.4' : '5.7',
  }),
  getOne: ({ name }, world, call) => ({ database: toRecord(known(world, name, call)) }),
  create({ name, password, comment, allow_password_decrypt }, world) {
    const added = addDatabase(world, name, password, comment, allow_password_decrypt)
    // addDatabase returns either the new record or a refusal code as a string, so the type of the
    // result tells them apart.
    return typeof added === 'string' ? refuse(added) : { database: toRecord(added) }
  },
  drop: ({ name }, world, call) => drop(world, known(world, name, call)),
  update({ name, comment = '' }, world, call) {
    if (comment.length > 255) return refuse('INVALID_COMMENT')
    // A request without a comment erases the old one, because the default is an empty string.
    return { database: toRecord(Object.assign(known(world, name, call), { comment })) }
  },
  addAccess({ name, host, password, allow_password_decrypt }, world, call) {
    const database = known(world, name, call)
    if (!isHost(host)) return refuse('INVALID_HOST')
    if (database.accesses.has(host)) return refuse('ACCESS_ALREADY_EXISTS')
    // On the free plan localhost is the only host that can be added.
    if (host !== 'localhost' && customer(world).plan.group === 'free') return refuse('NOT_ALLOWED')
    // There is one saved-password flag per database and it concerns localhost, so asking for it on
    // another host is refused.
    if (host !== 'localhost' && allow_password_decrypt) return refuse('DECRYPTION_FAIL')
    const fault = passwordFault(password, name)
    if (fault) return refuse(fault)
    database.accesses.set(host, password)
    // Access from other hosts must leave the flag alone, or adding one would change whether the
    // localhost password can be shown.
    if (host === 'localhost') database.isPasswordSaved = allow_password_decrypt
    return { database: toRecord(database) }
  },
  updateAccess({ name, host, password, allow_password_decrypt }, world, call) {
    const database = known(world, name, call)
    if (!database.accesses.has(host)) call.fail(404)
    if (host !== 'localhost' && allow_password_decrypt) return refuse('DECRYPTION_FAIL')
    const fault = passwordFault(password, name)
    if (fault) return refuse(fault)
    database.accesses.set(host, password)
    // Each change of the localhost password also sets the flag anew from the request, so saving
    // lasts only if it is asked for again.
    if (host === 'localhost') database.isPasswordSaved = allow_password_decrypt
    return { database: toRecord(database) }
  },
  dropAccess: ({ name, host }, world, call) => (known(world, name, call).accesses.delete(host) ? {} : call.fail(404)),
  getDecryptedPassword({ name }, world, call) {
    const password = savedPassword(known(world, name, call))
    return password ? { password } : refuse('NOT_ALLOWED')
  },
})

/**
 * The cast to never lets a refusal be returned beside any reply type without widening that type.
 */
const panelRefusal = (error_description: string) => ({ error_code: 1, error_description }) as never

/**
 * Wraps a panel handler so that it receives the database already found; an unknown name is refused
 * before the handler runs.
 */
const withDatabase =
  <Request extends { dbname: string }, Reply>(
    answer: (database: HostedDatabase, request: Request, world: World) => Reply,
  ) =>
  (request: Request, world: World) => {
    const database = findDatabase(world, request.dbname)
    return database ? answer(database, request, world) : panelRefusal('База данных не найдена')
  }

/** The last thirty, oldest first. */
const series = (time: (ago: number) => string, value: (ago: number) => number) =>
  Array.from({ length: 30 }, (_, index): MysqlPoint => [time(29 - index), value(29 - index)])
/**
 * Keeps the first 13 characters, the date and hour, and sets minutes and seconds to zero.
 */
const hourAgo = (ago: number) => `${moscowTime(Date.now() - ago * 3_600_000).slice(0, 13)}:00:00`
const dayAgo = (ago: number) => `${day(-ago)} 00:00:00`
/**
 * A repeatable wave in place of measurements: ago 0 gives 14 and ago 6 gives 24, which the daily
 * series multiplies to 336 and 576. An empty database stays at 0.
 */
const load = ({ size }: HostedDatabase, ago: number) => (size ? Math.round(14 + 9 * Math.sin(ago / 3) + (ago % 4)) : 0)

/** A database that nobody has used has none. */
const figures = ({ size }: HostedDatabase, days: number): MysqlLoadFigures | [] =>
  size
    ? {
        cpu_time: 372 * days,
        total_connections: 8_410 * days,
        connected_time: 2_930 * days,
        busy_time: 611 * days,
        select_commands: 152_300 * days,
        update_commands: 4_120 * days,
        other_commands: 17_800 * days,
        lost_connections: 3 * days,
        concurrent_connections: 12,
        rows_fetched: 901_400 * days,
        rows_updated: 5_230 * days,
        table_rows_read: 3_480_000 * days,
        commit_transactions: 3_900 * days,
        rollback_transactions: 14 * days,
        empty_queries: 21_060 * days,
      }
    : []

/**
 * The shares add up to 0.95, so the listed tables come to slightly less than the whole: a size of
 * 200 gives 110, 60 and 20.
 */
const tableShares = { orders: 0.55, sessions: 0.3, users: 0.1 }

/**
 * Past sizes shrink by one percent per day back, so ten days ago shows 90 percent of today's
 * figure.
 */
const olderPanel = implement(LegacyMysqlClient, {
  dropDb: withDatabase((database, _, world) => drop(world, database)),
  getHoursDbStatistics: withDatabase((database) => ({
    total_day: figures(database, 1),
    // A restart of the server sets its counters back.
    hours: series(hourAgo, (ago) => (ago === 7 ? -4 : load(database, ago))),
  })),
  getDaysDbStatistics: withDatabase((database) => ({
    total_month: figures(database, 30),
    days: series(dayAgo, (ago) => 24 * load(database, ago)),
  })),
  getSizeDbStatistics: withDatabase(({ size }) => ({
    size_days: series(dayAgo, (ago) => Math.round((size / 1024) * (1 - ago / 100))),
  })),
  dropAccess: withDatabase(({ accesses }, { access }) =>
    accesses.delete(access) ? {} : panelRefusal('Доступ не найден'),
  ),
  getLocalAccessPassword: withDatabase((database) => ({ password: savedPassword(database) ?? '' })),
  allowPasswordDecrypt: withDatabase((database, { password }) => {
    // The password is already in the access map; the caller must repeat it before the flag lets it
    // be shown.
    if (database.accesses.get('localhost') !== password) return panelRefusal('Неверный пароль')
    database.isPasswordSaved = true
    return {}
  }),
  changeComment: withDatabase((database, { comment = '' }) => {
    if (comment.length > 255) return panelRefusal('Ошибка валидации комментария')
    database.comment = comment
    return {}
  }),
  // Sorts a copy, largest first, so the order that getList returns is not disturbed.
  getOversizeInfo: (_, world) =>
    databases(world)
      .toSorted((a, b) => b.size - a.size)
      .map(({ name, size }) => ({
        name,
        size,
        tables: size ? Object.entries(tableShares).map(([name, share]) => ({ name, size: size * share })) : [],
      })),
})

const phpMyAdminPage = toolPage('phpMyAdmin')

export default [
  ...service,
  ...olderPanel,
  ...implementOpenPath('GET', '/servers/{server}/phpMyAdmin', phpMyAdminPage),
  ...implementOpenPath('POST', '/servers/{server}/phpMyAdmin/index.php', phpMyAdminPage),
]
