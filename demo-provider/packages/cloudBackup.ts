/** The copies that the provider makes of managed databases. */
import { randomUUID } from 'node:crypto'
import {
  MysqlBackupServiceHttpClient,
  PostgresqlBackupServiceHttpClient,
  type DatabaseRestoreOrder,
} from '@/service-definitions/cloudBackup.v1'
import { isBlocked, now } from '../cloud/account'
import { listOf, ownFields } from '../cloud/listLanguage'
import { findService, kindOf, services } from '../cloud/services'
import { daysAgo } from '../server/dates'
import { implement, refuse, type Handlers } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId, worldState } from '../server/world'

/**
 * Runs once for each engine, so MySQL and PostgreSQL keep separate lists of copies and orders. A
 * service older than seven days gets copies aged 1, 4 and 7 days, thus two such services give six.
 * Creation times compare as text, and a missing one counts as old enough.
 */
function handlersOf(engine: 'mysql' | 'postgresql'): Handlers<typeof MysqlBackupServiceHttpClient.endpoints> {
  const copies = worldState((world) =>
    services(world)
      .filter((service) => kindOf(service)?.key === engine && (service.created_at ?? '') < daysAgo(7))
      .flatMap(({ id, display_name }) =>
        [1, 4, 7].map((age) => ({
          id: String(nextId()),
          service_uuid: id,
          service_name: display_name,
          date: daysAgo(age),
        })),
      ),
  )
  // With age 5 the copy is six days old, the order five, and its completion 0.01 of a day later,
  // about 14 minutes.
  const pastOrder = (service_id: string, service_name: string, age: number): DatabaseRestoreOrder => ({
    id: String(nextId()),
    service_id,
    copy_info: { id: String(nextId()), service_name, date: daysAgo(age + 1) },
    status: 'COMPLETED',
    date_create: daysAgo(age),
    date_complete: daysAgo(age - 0.01),
  })
  // Without a copy there is no history at all. Services already marked as restoring come first,
  // with an unfinished order each, so the list agrees with their state.
  const orders = worldState((world): DatabaseRestoreOrder[] => {
    const [copy] = copies(world)
    if (!copy) return []
    const running = services(world).filter((service) => service.restoring && kindOf(service).key === engine)
    return [
      ...running.map(({ id, display_name }): DatabaseRestoreOrder => ({
        ...pastOrder(id, display_name, 0),
        status: 'PROCESSING',
        date_complete: undefined,
      })),
      pastOrder(copy.service_uuid, copy.service_name, 5),
      { ...pastOrder(copy.service_uuid, copy.service_name, 6), status: 'ERROR' },
      pastOrder(randomUUID(), `old-${engine}`, 40), // of a service that was deleted since
    ]
  })

  return {
    getList: (request, world, call) => ({
      copy: listOf(copies(world), request, ownFields('service_uuid'), call).items,
    }),
    // A missing, zero or unreadable limit becomes undefined, and slice then returns the whole
    // list; '2' gives the two newest.
    getOrders: ({ limit }, world) => ({ order: orders(world).slice(0, Number(limit) || undefined) }),
    restore({ copy_id }, world, call) {
      const copy_info = copies(world).find(({ id }) => id === copy_id) ?? call.fail(404)
      const service = findService(world, copy_info.service_uuid) ?? call.fail(404)
      if (isBlocked(world)) return refuse('SERVICE_DISABLED')
      // A service stays RUNNING while it is restored, so the flag has to be tested beside the
      // status to keep a second restore out.
      if (service.status !== 'RUNNING' || service.restoring) return refuse('INVALID_STATE')
      const service_id = service.id
      const order: DatabaseRestoreOrder = {
        id: String(nextId()),
        service_id,
        copy_info,
        status: 'PROCESSING',
        date_create: now(),
      }
      // Comes before the flag is set: if the list is first built by this call, the service would
      // otherwise also be taken for one with a restore under way and appear twice.
      orders(world).unshift(order)
      service.restoring = true
      sendEvent(world, 'cloud.service.backup.restore.processing', { service_id })
      startJob(world, 15_000, () => {
        // The stored order is altered in place, so getOrders shows it as completed, and the event
        // goes out after both records are up to date.
        Object.assign(order, { status: 'COMPLETED', date_complete: now() })
        service.restoring = false
        sendEvent(world, 'cloud.service.backup.restore.completed', { service_id })
      })
      return {}
    },
  }
}

export default [
  ...implement(MysqlBackupServiceHttpClient, handlersOf('mysql')),
  ...implement(PostgresqlBackupServiceHttpClient, handlersOf('postgresql')),
]
