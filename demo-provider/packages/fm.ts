import { LegacyFmClient, type FileEntry } from '@/service-definitions/fm.legacy'
import { hosting } from '../account/hosting'
import { implement } from '../server/implement'
import type { World } from '../server/world'

const insideSite = ['cgi-bin', 'logs', 'public_html', 'tmp']
const insidePublic = ['css', 'images', 'index.php', 'js']

/** Names in a directory. */
function namesIn(world: World, path: string[]) {
  const { sites, directories, folders } = hosting(world)
  if (!path.length) return [...sites.map(({ name }) => name), ...directories].sort()
  const inside = `${path.join('/')}/`
  const made = folders.filter((folder) => folder.startsWith(inside)).map((folder) => folder.slice(inside.length))
  const isSite = sites.some(({ name }) => name === path[0])
  const usual = !isSite || path.length > 2 ? [] : path.length === 1 ? insideSite : insidePublic
  const isPublic = path.length === 1 || path[1] === 'public_html'
  return [...new Set([...(isPublic ? usual : []), ...made.map((folder) => folder.split('/')[0]!)])].sort()
}

export default implement(LegacyFmClient, {
  listFiles({ path }, world) {
    const folders = path.split('/').filter(Boolean)
    const items: FileEntry[] = namesIn(world, folders).map((name) => ({
      name,
      path: `/${folders.join('/')}`,
      is_dir: !name.endsWith('.php'),
    }))
    return { data: { items } }
  },
})
