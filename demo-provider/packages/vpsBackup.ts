/** The copies that the provider makes of servers by itself. A former server has the address 203.0.113.77. */
import { randomUUID } from 'node:crypto'
import {
  BackupServiceHttpClient,
  FileErrorCode,
  type BackupFile,
  type OrderInfo,
  type VpsInfo,
} from '@/service-definitions/vps.v1'
import { BackupServiceHttpClient as ProtectedBackupService } from '@/service-definitions/vpsProtected.v1'
import { now } from '../cloud/account'
import { hasIpv4 } from '../cloud/installation'
import { listOf, ownFields } from '../cloud/listLanguage'
import { announceServer } from '../cloud/serverJobs'
import { serverOr404, servers } from '../cloud/servers'
import { daysAgo } from '../server/dates'
import { implement, refuse } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId, worldState, type World } from '../server/world'

/**
 * Makes one copy for each age in days.
 */
const copiesOf = (vps_id: string, vps_name: string, ages: number[]) =>
  ages.map((age) => ({ id: String(nextId()), vps_id, vps_name, date: daysAgo(age) }))

/**
 * Takes the first four servers that are more than a week old, as the oldest copy is 7 days old and
 * can't precede its server. With three copies each, that gives 12 at most.
 */
const copies = worldState((world) =>
  servers(world)
    .filter(({ date_create = '' }) => date_create < daysAgo(7))
    .slice(0, 4)
    .flatMap(({ id, display_name }) => copiesOf(id, display_name, [1, 4, 7])),
)
const findCopy = (world: World, id: string) => copies(world).find((copy) => copy.id === id)

/**
 * Sixty names, from access-1.log to access-60.log, make a folder long enough to scroll.
 */
const logs = Array.from({ length: 60 }, (_, day) => `access-${day + 1}.log`)
/**
 * The keys are the folders and the values their entries. Whatever is not a key counts as a file,
 * so a new folder needs both an entry in its parent and a key of its own, without a slash at the
 * end.
 */
const tree: Record<string, string[] | undefined> = {
  '/': ['etc', 'root', 'var'],
  '/etc': ['hosts', 'nginx.conf'],
  '/root': ['notes.txt'],
  '/var': ['log', 'www'],
  '/var/log': logs,
  '/var/www': ['index.html', 'logo.png'],
}

/**
 * One code for each failed path; the first six logs share the quota error, which makes nine
 * failures together.
 */
const fileErrors = {
  '/etc/hosts': FileErrorCode.PERMISSION_DENIED,
  '/var/www/logo.png': FileErrorCode.FILE_EXISTS,
  '/root/notes.txt': FileErrorCode.INTERNAL_ERROR,
  ...Object.fromEntries(logs.slice(0, 6).map((name) => [`/var/log/${name}`, FileErrorCode.DISK_QUOTA_EXCEEDED])),
}
const orders = worldState((world) => {
  const outcomes: Pick<OrderInfo, 'status' | 'path' | 'error_details'>[] = [
    { status: 'COMPLETED', path: logs.slice(0, 6).map((name) => `/var/log/${name}`) },
    {
      status: 'COMPLETED_PARTIALLY',
      path: tree['/']?.map((name) => `/${name}`),
      error_details: { file_error: { error: fileErrors } },
    },
    { status: 'ERROR', path: ['/etc'] },
  ]
  return outcomes.flatMap((outcome, index): OrderInfo[] => {
    // Gives the indexes 2, 5 and 8, the oldest copy of each of the first three servers. With fewer
    // servers there is no copy at that place, and the order is left out.
    const copy_info = copies(world)[index * 3 + 2]
    // Completion comes 0.01 day after creation, a little over 14 minutes.
    const dates = { date_create: daysAgo(3 + index), date_complete: daysAgo(2.99 + index) }
    return copy_info ? [{ id: String(nextId()), vps_id: copy_info.vps_id, copy_info, ...dates, ...outcome }] : []
  })
})
const usedNonces = worldState(() => new Set<string>())

function entryOf(folder: string, name: string, mtime: string): BackupFile {
  // The root adds no prefix, otherwise its entries would start with two slashes.
  const path = `${folder === '/' ? '' : folder}/${name}`
  // The size is made up from the path and so stays the same between calls: /etc/hosts has 10
  // characters and gets 3110. A name without a dot has no extension.
  return { name, path, ext: name.split('.')[1], is_dir: path in tree, mtime, size: path.length * 311 }
}

function restore(world: World, server: VpsInfo, facts: Pick<OrderInfo, 'copy_info' | 'path' | 'affect_live'>) {
  const { id: vps_id, display_name: vps_name } = server
  const id = String(nextId())
  const order: OrderInfo = { id, type: 'RESTORE', status: 'PROCESSING', date_create: now(), vps_id, vps_name, ...facts }
  // New orders go to the front, so the list runs from the newest.
  orders(world).unshift(order)
  // The mark refuses a second restore until the job below clears it, and has to be set before the
  // announcement that shows it.
  server.restoring = true
  announceServer(world, server)
  startJob(world, 15_000, () => {
    // Alters the same object that lies in the list, so getOrders shows the completion without
    // another write.
    Object.assign(order, { status: 'COMPLETED', date_complete: now() })
    server.restoring = false
    sendEvent(world, 'vps.backup_file.restore.complete', { id, vps_id })
    announceServer(world, server)
  })
  return { order }
}

export default [
  ...implement(BackupServiceHttpClient, {
    // A limit that is missing, zero or not a number becomes undefined, and slice then returns the
    // whole list.
    getOrders: ({ limit }, world) => ({ order: orders(world).slice(0, Number(limit) || undefined) }),
    getAvailableCopies: (request, world, call) => ({
      copy: listOf(copies(world), request, ownFields('vps_id'), call).items,
    }),
    getBackupFileList({ copy_id, path }, world, call) {
      const { date } = findCopy(world, copy_id) ?? call.fail(404)
      // Drops one slash from the end, but only after another character: /var/ becomes /var, while
      // the root stays as it is.
      const folder = path.replace(/(.)\/$/, '$1')
      // A path that names a file is no key of the tree and ends in 404 like an unknown folder. All
      // entries take the date of the copy.
      const entries = (tree[folder] ?? call.fail(404)).map((name) => entryOf(folder, name, date))
      // Cuts off the last part of the path: /var/log leads up to /var, and /var, of which nothing
      // is left, to the root.
      const up = { name: '..', path: folder.replace(/\/[^/]*$/, '') || '/', is_dir: true }
      return { file: folder === '/' ? entries : [up, ...entries] }
    },
    restoreFile({ id, copy_id, path, affect_live }, world, call) {
      const server = serverOr404(world, id, call)
      if (!path.length || path.includes('')) return refuse('INVALID_PATH_LIST')
      if (server.restoring) return refuse('ALREADY_RESTORING')
      if (server.archived) return refuse('INVALID_TARGET')
      if (affect_live && !hasIpv4(server)) return refuse('LIVE_RESTORE_WITHOUT_PUBLIC_IP_NOT_SUPPORTED')
      // The copy is looked up while the arguments are being built, so an unknown one fails before
      // an order exists or the server is marked.
      return restore(world, server, { copy_info: findCopy(world, copy_id) ?? call.fail(404), path, affect_live })
    },
    restoreServer({ id, copy_id }, world, call) {
      const server = serverOr404(world, id, call)
      if (server.restoring) return refuse('ALREADY_RESTORING')
      // The whole server is expressed as a restore of the root path and shares the rest of the way
      // with single files.
      return restore(world, server, { copy_info: findCopy(world, copy_id) ?? call.fail(404), path: ['/'] })
    },
  }),

  ...implement(ProtectedBackupService, {
    createDownloadOrder({ copy_id, path }, world) {
      if (!findCopy(world, copy_id)) return refuse('INTERNAL_ERROR')
      // Only an id is handed out; the order is not added to the list that getOrders shows.
      return path.length ? { order_id: String(nextId()) } : refuse('INVALID_PATH_LIST')
    },
    checkBackup({ ip, password, signed_nonce }, world) {
      if (!/^\d+(\.\d+){3}$/.test(ip)) return refuse('INVALID_IP')
      if (signed_nonce) {
        if (!/^[\da-f]{32}$/.test(signed_nonce.nonce)) return refuse('INVALID_NONCE')
        if (usedNonces(world).has(signed_nonce.nonce)) return refuse('NONCE_ALREADY_USED')
        // Recorded before the proof is judged, so a nonce is used up even if the request then
        // fails with INVALID_PROOF.
        usedNonces(world).add(signed_nonce.nonce)
      }
      if (!password && !signed_nonce?.sshsig.includes('SSH SIGNATURE')) return refuse('INVALID_PROOF')
      if (ip !== '203.0.113.77') return refuse('BACKUPS_NOT_FOUND')
      // The reply comes at once and the copies appear 15 seconds later. The test for the name is
      // made inside the job, so two requests sent during the wait still add the pair of copies
      // once.
      startJob(world, 15_000, () => {
        if (!copies(world).some(({ vps_name }) => vps_name === 'former-server'))
          copies(world).push(...copiesOf(randomUUID(), 'former-server', [90, 93]))
      })
      return { ok: true }
    },
  }),
]
