import { LegacyFmClient, type FileEntry } from '@/service-definitions/fm.legacy'
import { hosting } from '../hosting'
import { implement } from '../implement'
import type { World } from '../world'

const insideSite = ['cgi-bin', 'logs', 'public_html', 'tmp']
const insidePublic = ['css', 'images', 'index.php', 'js']

/** Names in a directory; those with a dot in the last level are files. */
function namesIn(world: World, [site, folder, deeper]: string[]) {
  const { sites, directories } = hosting(world)
  const names = [...sites.map(({ name }) => name), ...directories].sort()
  if (!site) return names
  if (!names.includes(site) || deeper) return []
  return folder ? (folder === 'public_html' ? insidePublic : []) : insideSite
}

export default implement(LegacyFmClient, {
  listFiles({ path }, world) {
    const folders = path.split('/').filter(Boolean)
    const items: FileEntry[] = namesIn(world, folders).map((name) => ({
      name,
      path: `/${folders.join('/')}`,
      is_dir: !(folders.length === 2 && name.includes('.')),
    }))
    return { data: { items } }
  },
})
