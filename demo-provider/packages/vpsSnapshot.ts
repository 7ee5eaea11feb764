/*
 * Makes, edits, removes and restores snapshots of servers. Creating and restoring answer at once
 * with an unfinished state, and a job ends them 15 seconds later and sends an event. Snapshots and
 * restores are kept in two lists of the world, and a restore points at its snapshot object, so a
 * change of status shows in both. Checks come before any change to these lists or to a server.
 */
import { SnapshotServiceHttpClient, type Restore } from '@/service-definitions/vps.v1'
import { customer } from '../account/customer'
import { canAfford, now, removeFrom } from '../cloud/account'
import { announceServer, refuseAction } from '../cloud/serverJobs'
import { serverOr404 } from '../cloud/servers'
import { findSnapshot, newSnapshot, snapshotPrices, snapshotRestores, snapshots } from '../cloud/snapshots'
import { isEnough } from '../cloud/tariffs'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId } from '../server/world'

export default implement(SnapshotServiceHttpClient, {
  getAll: (_, world) => ({ snapshot: snapshots(world) }),
  getAllRestores: (_, world) => ({ restore: snapshotRestores(world) }),
  createCalculator: ({ vps_id }, world, call) => snapshotPrices(serverOr404(world, vps_id, call)),
  create({ vps_id, description }, world, call) {
    const server = serverOr404(world, vps_id, call)
    if (server.archived || refuseAction(world, server)) return refuse('UNSUITABLE_VPS_STATUS')
    // One snapshot at a time for a server; other servers don't hinder it.
    if (snapshots(world).some((other) => other.vps_id === vps_id && other.status === 'CREATING'))
      return refuse('ALREADY_CREATING')
    const snapshot = newSnapshot(server, description)
    const { price_hour, price_day } = snapshotPrices(server)
    // With hourly billing the balance has to cover an hour, otherwise a day. The snapshot built
    // above is not in the list yet, so a refusal leaves no trace there.
    if (!canAfford(world, customer(world).isHourlyBilling ? price_hour : price_day)) return refuse('INSUFFICIENT_FUNDS')
    snapshots(world).push(snapshot)
    // The job changes the object that was stored and returned, and does so before the event, so a
    // reload on the event finds it DONE.
    startJob(world, 15_000, () => {
      snapshot.status = 'DONE'
      sendEvent(world, 'vps.snapshot.create.finished', { id: snapshot.id, vps_id })
    })
    return { snapshot }
  },
  edit: ({ id, description }, world, call) => ({
    snapshot: Object.assign(findSnapshot(world, id) ?? call.fail(404), { description }),
  }),
  remove({ id }, world, call) {
    const snapshot = findSnapshot(world, id) ?? call.fail(404)
    // Has to stand before the next check, which would answer the same case with the less telling
    // SNAPSHOT_NOT_DONE.
    if (snapshot.status === 'RESTORING') return refuse('SNAPSHOT_IS_RESTORING')
    if (snapshot.status !== 'DONE') return refuse('SNAPSHOT_NOT_DONE')
    removeFrom(snapshots(world), snapshot)
    sendEvent(world, 'vps.snapshot.remove.finished', { id, vps_id: snapshot.vps_id })
    // The reply is a copy marked DELETED; the removed object itself keeps its old status.
    return { snapshot: { ...snapshot, status: 'DELETED' } }
  },
  restore({ id, vps_id }, world, call) {
    const snapshot = findSnapshot(world, id) ?? call.fail(404)
    const server = serverOr404(world, vps_id, call)
    // One that is being restored can go to a second server meanwhile.
    if (snapshot.status !== 'DONE' && snapshot.status !== 'RESTORING') return refuse('SNAPSHOT_NOT_DONE')
    if (server.archived || refuseAction(world, server)) return refuse('UNSUITABLE_VPS_STATUS')
    if (server.region !== snapshot.region) return refuse('REGION_MISMATCH')
    if (!isEnough(server.configuration, snapshot.configuration)) return refuse('CONFIGURATION_NOT_ENOUGH')
    const restore: Restore = {
      id: String(nextId()),
      vps_id,
      vps_name: server.display_name,
      snapshot,
      target_type: 'EXISTING_VPS',
      status: 'PROCESSING',
      date_create: now(),
    }
    // The newest restore comes first, whereas new snapshots are added at the end of their list.
    snapshotRestores(world).unshift(restore)
    snapshot.status = 'RESTORING'
    // Set before the announcement, so that it goes out with the server marked as being restored.
    server.restoring = true
    announceServer(world, server)
    startJob(world, 15_000, () => {
      // Must come before the search below, or this restore would find itself still PROCESSING and
      // the snapshot would stay RESTORING.
      Object.assign(restore, { status: 'COMPLETED', date_complete: now() })
      // If a snapshot goes to one server at 0 seconds and to a second at 10, the first job ends at
      // 15 and finds the other restore still PROCESSING, so the snapshot stays RESTORING. The
      // second job, at 25, sets it to DONE.
      const isNeeded = snapshotRestores(world).some(
        (other) => other.snapshot === snapshot && other.status === 'PROCESSING',
      )
      if (!isNeeded) snapshot.status = 'DONE'
      server.restoring = false
      sendEvent(world, 'vps.snapshot.restore.finished', { id: restore.id, vps_id })
      announceServer(world, server)
    })
    return { restore }
  },
})
