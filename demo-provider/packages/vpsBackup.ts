/** The copies that the provider makes of servers by itself. */
import { BackupServiceHttpClient, type BackupFile, type OrderInfo, type VpsInfo } from '@/service-definitions/vps.v1'
import { BackupServiceHttpClient as ProtectedBackupService } from '@/service-definitions/vpsProtected.v1'
import { daysAgo, now, refusal } from '../cloud/account'
import { hasIpv4 } from '../cloud/installation'
import { listOf, ownFields } from '../cloud/listLanguage'
import { announceServer } from '../cloud/serverJobs'
import { serverOr404, servers } from '../cloud/servers'
import { implement } from '../server/implement'
import { startJob } from '../server/jobs'
import { sendEvent } from '../server/live'
import { nextId, worldState, type World } from '../server/world'

const copies = worldState((world) =>
  servers(world)
    .filter(({ date_create = '' }) => date_create < daysAgo(7))
    .slice(0, 4)
    .flatMap(({ id, display_name }) =>
      [1, 4, 7].map((age) => ({ id: String(nextId()), vps_id: id, vps_name: display_name, date: daysAgo(age) })),
    ),
)
const findCopy = (world: World, id: string) => copies(world).find((copy) => copy.id === id)
const orders = worldState((): OrderInfo[] => [])

const tree: Record<string, string[] | undefined> = {
  '/': ['etc', 'root', 'var'],
  '/etc': ['hosts', 'nginx.conf'],
  '/root': ['notes.txt'],
  '/var': ['www'],
  '/var/www': ['index.html', 'logo.png'],
}
function entryOf(folder: string, name: string, mtime: string): BackupFile {
  const path = `${folder === '/' ? '' : folder}/${name}`
  return { name, path, ext: name.split('.')[1], is_dir: path in tree, mtime, size: path.length * 311 }
}

function restore(world: World, server: VpsInfo, facts: Pick<OrderInfo, 'copy_info' | 'path' | 'affect_live'>) {
  const { id: vps_id, display_name: vps_name } = server
  const id = String(nextId())
  const order: OrderInfo = { id, type: 'RESTORE', status: 'PROCESSING', date_create: now(), vps_id, vps_name, ...facts }
  orders(world).unshift(order)
  server.restoring = true
  announceServer(world, server)
  startJob(world, 12_000, () => {
    Object.assign(order, { status: 'COMPLETED', date_complete: now() })
    server.restoring = false
    sendEvent(world, 'vps.backup_file.restore.complete', { id, vps_id })
    announceServer(world, server)
  })
  return { order }
}

export default [
  ...implement(BackupServiceHttpClient, {
    getOrders: ({ limit }, world) => ({ order: orders(world).slice(0, Number(limit) || undefined) }),
    getAvailableCopies: (request, world, call) => ({
      copy: listOf(copies(world), request, ownFields('vps_id'), call).items,
    }),
    getBackupFileList({ copy_id, path }, world, call) {
      const { date } = findCopy(world, copy_id) ?? call.fail(404)
      const folder = path.replace(/(.)\/$/, '$1')
      const entries = (tree[folder] ?? call.fail(404)).map((name) => entryOf(folder, name, date))
      const up = { name: '..', path: folder.replace(/\/[^/]*$/, '') || '/', is_dir: true }
      return { file: folder === '/' ? entries : [up, ...entries] }
    },
    restoreFile({ id, copy_id, path, affect_live }, world, call) {
      const server = serverOr404(world, id, call)
      if (!path.length || path.includes('')) return refusal('INVALID_PATH_LIST')
      if (server.restoring) return refusal('ALREADY_RESTORING')
      if (server.archived) return refusal('INVALID_TARGET')
      if (affect_live && !hasIpv4(server)) return refusal('LIVE_RESTORE_WITHOUT_PUBLIC_IP_NOT_SUPPORTED')
      return restore(world, server, { copy_info: findCopy(world, copy_id) ?? call.fail(404), path, affect_live })
    },
    restoreServer({ id, copy_id }, world, call) {
      const server = serverOr404(world, id, call)
      if (server.restoring) return refusal('ALREADY_RESTORING')
      return restore(world, server, { copy_info: findCopy(world, copy_id) ?? call.fail(404), path: ['/'] })
    },
  }),

  ...implement(ProtectedBackupService, {
    createDownloadOrder({ copy_id, path }, world) {
      if (!findCopy(world, copy_id)) return refusal('INTERNAL_ERROR')
      return path.length ? { order_id: String(nextId()) } : refusal('INVALID_PATH_LIST')
    },
    checkBackup({ ip, password, signed_nonce }) {
      if (!/^\d+(\.\d+){3}$/.test(ip)) return refusal('INVALID_IP')
      return refusal(password || signed_nonce?.sshsig ? 'BACKUPS_NOT_FOUND' : 'INVALID_PROOF')
    },
  }),
]
