/** What happens to a server after a request has been accepted. It has one job at a time: a new one replaces the last. */
import type { VpsInfo, VpsStatus } from '@/service-definitions/vps.v1'
import { startJob, type Job } from '../server/jobs'
import { sendEvent } from '../server/live'
import type { World } from '../server/world'
import { isBlocked } from './account'
import { isSystem } from './software'
import { refuse } from '../server/implement'

/** The real provider waits a day. */
const timeUntilArchive = 5 * 60_000

const jobs = new WeakMap<VpsInfo, Job>()

export const announceServer = (world: World, { id }: VpsInfo, event = 'vps.info.update') =>
  void sendEvent(world, event, { vps_id: id })

export const cancelJob = (server: VpsInfo) => jobs.get(server)?.cancel()

function later(world: World, server: VpsInfo, ms: number, event: string, result: () => void) {
  cancelJob(server)
  const job = startJob(world, ms, () => {
    result()
    announceServer(world, server, event)
  })
  jobs.set(server, job)
}

/** Passes through a status on its way to running or stopped, and gives the reply of the request that began it. */
export function transition(
  world: World,
  server: VpsInfo,
  through: VpsStatus,
  to: 'RUNNING' | 'STOPPED',
  { ms = 6_000, event = to === 'RUNNING' ? 'vps.start' : 'vps.stop', result = () => {} } = {},
) {
  server.status = through
  announceServer(world, server)
  later(world, server, ms, event, () => {
    server.status = to
    result()
    if (to === 'STOPPED') later(world, server, timeUntilArchive, 'vps.info.update', () => (server.archived = true))
  })
  return { vps: server }
}

/** A fresh system comes up; whatever else was chosen is installed after that. */
export function setUp(world: World, server: VpsInfo, through: 'CREATING' | 'REINSTALLING') {
  const software = server.software!
  software.status = 'PENDING'
  return transition(world, server, through, 'RUNNING', {
    ms: 10_000,
    event: through === 'CREATING' ? 'vps.start' : 'vps.reinstall',
    result() {
      const isComplete = isSystem(software) || software.name === 'userimage'
      software.status = isComplete ? 'INSTALLED' : 'INSTALLING'
      if (through === 'CREATING') announceServer(world, server, 'vps.create')
      if (isComplete) return
      announceServer(world, server, 'vps.software.install.start')
      later(world, server, 8_000, 'vps.software.install.complete', () => (software.status = 'INSTALLED'))
    },
  })
}

export const isDisabled = (world: World, server: VpsInfo) => isBlocked(world) || !server.manage_enabled

/** Why a server takes no order now; `statuses` are those in which it would. */
export function refuseAction(world: World, server: VpsInfo, statuses: VpsStatus[] = ['RUNNING', 'STOPPED']) {
  if (isDisabled(world, server)) return refuse('SERVICE_DISABLED')
  const isHeld = server.migrating || server.restoring || server.unblocking || server.host_unavailable
  return isHeld || server.unarchiving || !statuses.includes(server.status!) ? refuse('INVALID_STATE') : undefined
}
