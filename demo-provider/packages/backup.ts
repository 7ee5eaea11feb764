/*
 * Serves the restore points of files and databases, the jobs that download or restore them, and
 * the copies a user orders by hand. An order becomes a job record in the world's history, and
 * timed callbacks alter that same record, so reading the history shows the progress. A finished
 * inline job carries a link, and the download path finds the job again by that link. Both halves,
 * files and databases, share the code for orders and dates.
 */
import {
  ALREADY_RESTORING,
  LegacyBackupClient,
  ORDER_ALREADY_PROCESSING,
  type BackupJob,
} from '@/service-definitions/backup.legacy'
import {
  backupJobs,
  databasesIn,
  filesIn,
  findPoint,
  makeManualCopy,
  manualCopies,
  pointsOf,
  type Half,
} from '../account/backups'
import { moscowTime } from '../server/dates'
import { implement, implementPath, type Call } from '../server/implement'
import { startJob } from '../server/jobs'
import { nextId, type World } from '../server/world'

/** When the point was made; the empty text names the present state. */
const timeOf = (world: World, half: Half, id: string, call: Call) =>
  id ? (findPoint(world, half, Number(id)) ?? call.fail(404)).time : Date.now()

/**
 * Both stages count as running: the job is 'pending' first, then 'dump_complete', and only
 * 'success' frees its targets for another restore.
 */
const isRunning = ({ status }: BackupJob) => status === 'pending' || status === 'dump_complete'

interface Order {
  backup_id: string
  paths?: string | string[]
  bases?: string | string[]
  inline_param?: string
}

const order = (operation: BackupJob['operation'], half: Half) => (request: Order, world: World, call: Call) => {
  // One value or an array both end up as a flat list; a request with neither paths nor bases fails
  // with 400.
  const targets = [request.paths ?? request.bases ?? call.fail(400)].flat()
  const type = `${operation}_${half}` as const
  const isTaken = (job: BackupJob) =>
    isRunning(job) && job.type === type && job.target_list?.some((target) => targets.includes(target))
  // Only restores exclude each other, and only within one half. While a restore of a and b runs,
  // one of b and c is refused, but one of c alone is accepted.
  if (operation === 'restore' && backupJobs(world).some(isTaken)) return { status: false, code: ALREADY_RESTORING }

  const job: BackupJob = {
    id: nextId(),
    status: 'pending',
    operation,
    type,
    is_inline: request.inline_param === 'browser',
    date_create: moscowTime(),
    date_restore: moscowTime(timeOf(world, half, request.backup_id, call)),
    target_list: targets,
  }
  // Newest first, the order in which getBackupHistory returns them. The callbacks below change
  // this stored object, so it must not be replaced by a copy.
  backupJobs(world).unshift(job)
  function finish() {
    Object.assign(job, { status: 'success', date_finish: moscowTime() })
    // For job 12 of the file half the name is the login followed by _file_12.tar.gz; a restore
    // gets no file name.
    if (operation === 'download') job.result_file = `${world.login}_${half}_${job.id}.tar.gz`
    if (job.is_inline) job.download_link = `archive${job.id}`
  }
  startJob(world, 15_000, () => {
    // The second wait starts when the first one ends, so success comes about 30 seconds after the
    // order.
    job.status = 'dump_complete'
    startJob(world, 15_000, finish)
  })
  return { status: true }
}

const findCopy = (world: World, id: string, call: Call) =>
  manualCopies(world).find((copy) => copy.id === Number(id)) ?? call.fail(404)

/**
 * Points without a tag or comment get empty texts. The replacement turns year-month-day with a
 * full time into day.month.year with hours and minutes, dropping the seconds.
 */
const listed = (world: World, half: Half) =>
  pointsOf(world, half).map(({ id, time, tag = '', comment = '' }) => ({
    backup_id: id,
    special_tag: tag,
    comment,
    date: moscowTime(time).replace(/^(\d+)-(\d+)-(\d+) (.{5}).*/, '$3.$2.$1 $4'),
  }))

export default [
  ...implement(LegacyBackupClient, {
    getDates: (_, world) => ({ dates: { file: listed(world, 'file'), mysql: listed(world, 'mysql') } }),
    getFileList({ backup_id, path }, world, call) {
      // An empty backup_id reads the present files; an unknown point or a path without files ends
      // in 404.
      const items = filesIn(world, path, timeOf(world, 'file', backup_id, call)) ?? call.fail(404)
      return { file_list: { path, backup_id: Number(backup_id), items } }
    },
    getDbList: ({ backup_id }, world, call) => ({
      db_list: { backup_id: Number(backup_id), items: databasesIn(world, timeOf(world, 'mysql', backup_id, call)) },
    }),
    getBackupHistory: (_, world) => backupJobs(world),
    dumpBackupFile: order('download', 'file'),
    dumpBackupBase: order('download', 'mysql'),
    restoreBackupFile: order('restore', 'file'),
    restoreBackupBase: order('restore', 'mysql'),

    // The price follows the place in the list: the first copy costs 0 and each later one 2, so
    // removing the first makes the next one free.
    getBackupManualList: (_, world) =>
      manualCopies(world).map(({ id, comment, ordered, made, isReady }, index) => ({
        id,
        comment,
        status: isReady ? 'created' : 'pending',
        date_create: moscowTime(ordered),
        date_backup: made ? moscowTime(made.time) : '0000-00-00 00:00:00',
        copies: made?.points ?? [],
        cost: index ? 2 : 0,
      })),
    getBackupManualCreate({ comment = '' }, world) {
      // One unfinished copy blocks a new order, whatever its comment.
      if (manualCopies(world).some(({ isReady }) => !isReady))
        return { backup_info: { error_code: ORDER_ALREADY_PROCESSING } }
      const copy = { id: nextId(), comment, ordered: Date.now(), isReady: false }
      manualCopies(world).push(copy)
      makeManualCopy(world, copy)
      return { backup_info: {} }
    },
    getBackupManualRecreate({ backup_id }, world, call) {
      makeManualCopy(world, findCopy(world, backup_id, call))
      return {}
    },
    getBackupManualRemove({ backup_id }, world, call) {
      // findCopy fails with 404 for an unknown id before the splice; otherwise indexOf would give
      // -1 and the last copy would go.
      manualCopies(world).splice(manualCopies(world).indexOf(findCopy(world, backup_id, call)), 1)
      return {}
    },
  }),
  ...implementPath('GET', '/backup/download/{token}', ({ token }, world, call) => {
    // The link is set only when an inline job finishes, so a token leads nowhere while its job is
    // still running.
    const job = backupJobs(world).find(({ download_link }) => download_link === token) ?? call.fail(404)
    call.setHeader('content-type', 'application/octet-stream')
    call.setHeader('content-disposition', `attachment; filename="${job.result_file}"`)
    return `${job.target_list?.join('\n')}\n`
  }),
]
