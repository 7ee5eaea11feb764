/** The copies of a hosting account, what they hold, and the jobs that were run on them. */
import type { BackupFileItem, BackupJob } from '@/service-definitions/backup.legacy'
import { day, dayMs, moscowTime } from '../server/dates'
import { startJob } from '../server/jobs'
import { nextId, worldState, type World } from '../server/world'
import { databases } from './databases'
import { hosting } from './hosting'

export type Half = 'file' | 'mysql'

/**
 * `tag` is set for points of manual copies and absent from the nightly ones.
 */
interface Point {
  id: number
  time: number
  tag?: string
  comment?: string
}
interface ManualCopy {
  id: number
  comment: string
  ordered: number
  isReady: boolean
  /** Each point holds files and databases. */
  made?: { time: number; points: number[] }
}

/**
 * The fixed offset makes the hour Moscow time whatever the time zone of the machine.
 */
const daysAgo = (days: number, time: string) => Date.parse(`${day(-days)}T${time}+03:00`)
const hasCopies = ({ kind }: World) => ['demo', 'agency', 'company', 'trouble'].includes(kind)

/** Fourteen nights. Three days ago there were two copies, five days ago none of the databases. */
function automaticPoints(half: Half): Point[] {
  const nights = Array.from({ length: 14 }, (_, index) => index + 1)
  // Ids count down with age: databases get 1999 to 1986 without 1995, files get 999 to 986. The
  // second file copy of three days ago, 1001, stands beside 997. The ranges of the two halves
  // don't meet.
  if (half === 'mysql')
    return nights.filter((days) => days !== 5).map((days) => ({ id: 2_000 - days, time: daysAgo(days, '05:30') }))
  return [
    ...nights.map((days) => ({ id: 1_000 - days, time: daysAgo(days, '04:10') })),
    { id: 1_001, time: daysAgo(3, '16:45'), comment: 'Перед переездом на новый сервер' },
  ]
}

export const manualCopies = worldState((world): ManualCopy[] => {
  const copy = (id: number, comment: string, time: number, points: number[]) => ({
    id,
    comment,
    ordered: time,
    isReady: true,
    made: { time, points },
  })
  if (!hasCopies(world)) return []
  return [
    copy(71, '', daysAgo(90, '11:20'), [302, 301]),
    copy(72, 'До обновления магазина', daysAgo(20, '18:05'), [411, 412]),
  ]
})

/**
 * The record is changed in place, so the list in `manualCopies` shows the progress. Clearing
 * `made` takes the old points out of `pointsOf` at once; after 30 seconds a single new point
 * replaces them, however many there were.
 */
export function makeManualCopy(world: World, copy: ManualCopy) {
  Object.assign(copy, { isReady: false, made: undefined })
  startJob(world, 30_000, () => Object.assign(copy, { isReady: true, made: { time: Date.now(), points: [nextId()] } }))
}

/**
 * A manual point appears under the same id in both halves, such as 411, whereas automatic ids
 * differ between them. A copy still being made adds nothing. The result is not sorted by time:
 * manual points follow the automatic ones.
 */
export const pointsOf = (world: World, half: Half): Point[] => [
  ...(hasCopies(world) ? automaticPoints(half) : []),
  ...manualCopies(world).flatMap(
    ({ id: copy, comment, made }) =>
      made?.points.map((id) => ({ id, time: made.time, tag: `manual-${copy}`, comment })) ?? [],
  ),
]
export const findPoint = (world: World, half: Half, id: number) =>
  pointsOf(world, half).find((point) => point.id === id)

/**
 * A record without `madeAt` counts as made at 0, so it is in every copy; one created later than
 * the copy is left out.
 */
const namesAt = (time: number, records: { name: string; madeAt?: number }[]) =>
  records.filter(({ madeAt = 0 }) => madeAt <= time).map(({ name }) => name)

/** A directory's name ends with "/". */
function namesIn(world: World, [site, ...below]: string[], time: number) {
  // For "/blog/public_html/" the site is "blog" and `below` is ["public_html"]. No site means the
  // home directory, and a site made after the copy gives undefined.
  const sites = namesAt(time, hosting(world).sites)
  const date = moscowTime(time).slice(0, 10)
  if (!site) return [...sites.map((name) => `${name}/`), '.bashrc', `orders-${date}.csv`]
  if (!sites.includes(site)) return undefined
  // The rest of the path is the key, with '' for the site's own directory. An empty list means an
  // empty directory, while a missing key gives undefined, meaning there is no such directory;
  // callers depend on the difference.
  return new Map([
    ['', ['public_html/', 'tmp/']],
    ['tmp', []],
    ['public_html', ['images/', '.htaccess', 'config.php', 'index.php', 'price list.xlsx', `sitemap-${date}.xml`]],
    ['public_html/images', Array.from({ length: 240 }, (_, index) => `photo-${index + 1}.jpg`)],
  ]).get(below.join('/'))
}

/** What a directory held at that time; nothing when there was no such directory. */
export function filesIn(world: World, path: string, time: number): BackupFileItem[] | undefined {
  // Dropping empty parts makes leading, trailing and doubled slashes harmless.
  const names = namesIn(world, path.split('/').filter(Boolean), time)
  // The two dot entries are added to an empty directory as well, but a missing one stays
  // undefined.
  return (names && ['./', '../', ...names])?.map((entry, index) => {
    // Spreads the dates over 0 to 29 days and takes off one more hour, so that no file is newer
    // than its copy. Index 4 gives 28 days and an hour, index 5 wraps round to 5 days and an hour.
    const changed = time - ((index * 7) % 30) * dayMs - 3_600_000
    const isDir = entry.endsWith('/')
    // The extension needs a character before its dot: ".bashrc" has none, "price list.xlsx" gives
    // "xlsx".
    return {
      name: isDir ? entry.slice(0, -1) : entry,
      path,
      is_dir: isDir,
      ext: isDir ? '' : (/.\.(\w+)$/.exec(entry)?.[1] ?? ''),
      mtime: Math.floor(changed / 1000),
      mtime_str: moscowTime(changed),
    }
  })
}

/** Copies older than a week have a database that is gone since. */
export const databasesIn = (world: World, time: number) => [
  ...namesAt(time, databases(world)),
  ...(time < Date.now() - 7 * dayMs ? [`${world.login}_old`] : []),
]

/** The newest first. */
export const backupJobs = worldState((world): BackupJob[] => {
  if (!hasCopies(world)) return []
  // The id comes from the age, so two jobs can't share a day: one day ago gives 4099, the number
  // in the download link below. `date_restore` is the night before the job, at the hour of the
  // automatic file copies. `facts` is spread last to override any of the defaults.
  const job = (days: number, type: BackupJob['type'], facts: Partial<BackupJob> = {}): BackupJob => ({
    id: 4_100 - days,
    status: 'success',
    operation: type.startsWith('restore') ? 'restore' : 'download',
    type,
    date_create: moscowTime(daysAgo(days, '12:10')),
    date_restore: moscowTime(daysAgo(days + 1, '04:10')),
    date_finish: moscowTime(daysAgo(days, '12:24')),
    target_list: type.endsWith('mysql')
      ? databasesIn(world, Date.now()).slice(0, 2)
      : hosting(world)
          .sites.slice(0, 2)
          .map(({ name }) => `/${name}/public_html`),
    ...facts,
  })
  const archive = (name: string) => ({ result_file: `${world.login}_${name}.tar.gz` })
  // The days have to grow down the list, since the order is written by hand and not sorted.
  return [
    job(1, 'download_file', { ...archive('files'), is_inline: true, download_link: 'archive4099' }),
    job(2, 'restore_mysql', { status: 'delayed', date_finish: '' }),
    job(3, 'download_file', { status: 'error', error_code: 'not_enough_space' }),
    job(5, 'restore_file'),
    job(6, 'download_mysql', archive('mysql')),
    job(8, 'download_mysql', { ...archive('mysql_old'), is_inline: true }),
    job(9, 'restore_file', { status: 'canceled' }),
    job(12, 'restore_mysql', { status: 'error' }),
  ]
})
