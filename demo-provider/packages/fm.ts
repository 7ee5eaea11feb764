/*
 * Answers directory listings from a made-up tree that is derived anew on each call from the
 * account's sites and directories plus fixed names.
 */
import { LegacyFmClient, type FileEntry } from '@/service-definitions/fm.legacy'
import { hosting } from '../account/hosting'
import { implement } from '../server/implement'
import type { World } from '../server/world'

const insideSite = [
  'cgi-bin/',
  'logs/',
  'tmp/',
  ...['css/', 'images/', 'index.php', 'js/'].map((name) => `public_html/${name}`),
]
const scripts = ['backup.sh', 'empty/', 'import.php', 'notes.txt', 'old jobs/clean up;1.php', 'report.pl', 'run']

/** All that lies below the home directory; the path of a directory ends in "/". */
function pathsOf(world: World) {
  const { sites, directories, folders } = hosting(world)
  return [
    ...sites.flatMap(({ name }) => insideSite.map((path) => `${name}/${path}`)),
    ...[...directories, ...folders].map((path) => `${path}/`),
    ...scripts.map((path) => `scripts/${path}`),
  ]
}

export default implement(LegacyFmClient, {
  listFiles({ path }, world, call) {
    const folders = path.split('/').filter(Boolean)
    // An empty path gives an empty prefix and so lists the home directory. The closing slash keeps
    // `logs` from matching `logs2/`.
    const start = folders.map((folder) => `${folder}/`).join('')
    const inside = pathsOf(world).filter((known) => known.startsWith(start))
    // An empty directory passes, because its own path matches the prefix.
    if (!inside.length) return call.fail(200, { error_code: 1, error_description: 'No such directory' })
    // Keeps the first segment after the prefix: below `scripts/`, `old jobs/clean up;1.php`
    // becomes `old jobs/`. The directory's own path leaves an empty name, which is dropped.
    const names = new Set(inside.map((known) => /^[^/]*\/?/.exec(known.slice(start.length))![0]).filter(Boolean))
    const items: FileEntry[] = [...names]
      .sort()
      .map((name) => ({ name: name.replace('/', ''), path: `/${folders.join('/')}`, is_dir: name.endsWith('/') }))
    return { data: { items } }
  },
})
