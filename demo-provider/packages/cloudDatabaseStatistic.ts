/** What is measured on a managed database. A suspended one is unknown here; the memory of "isolated" lacks a value. */
import {
  MysqlStatisticServiceHttpClient,
  PostgresqlStatisticServiceHttpClient,
} from '@/service-definitions/cloudDatabase.v1'
import { engineInfoOf } from '../cloud/databases'
import { machineStatistics } from '../cloud/machineStatistics'
import { findService } from '../cloud/services'
import { timesOf } from '../cloud/statistics'
import { implement } from '../server/implement'

const handlers = machineStatistics(({ service_id, period }: { service_id?: string; period?: string }, world, call) => {
  const service = findService(world, service_id)
  if (!service || service.status === 'SUSPENDED') return call.fail(404)
  const { cpu_count = 1, memory, disk_size } = engineInfoOf(service)?.configuration ?? {}
  return {
    name: service.slug,
    times: timesOf(period),
    sizes: { cpu_count, memory: Number(memory), disk_size: Number(disk_size) },
  }
})

const getMemory: typeof handlers.getMemory = (request, world, call) => {
  const reply = handlers.getMemory(request, world, call)
  if (findService(world, request.service_id)?.slug === 'isolated') reply.memory.value.pop()
  return reply
}

export default [
  ...implement(MysqlStatisticServiceHttpClient, handlers),
  ...implement(PostgresqlStatisticServiceHttpClient, { ...handlers, getMemory }),
]
