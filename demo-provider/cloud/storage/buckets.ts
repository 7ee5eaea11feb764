/** What lies in the buckets, and whose keys open them. */
import { createHash, randomBytes } from 'node:crypto'
import { worldState, type World } from '../../server/world'

export interface StoredObject {
  /** Absent: made up while it is read. */
  content?: Buffer
  size: number
  etag: string
  modified: Date
  /** Those that it is served with, the customer's own "x-amz-meta-…" among them. */
  headers: Record<string, string>
  isLocked?: boolean
  /** Everybody may read it, whatever the bucket says. */
  isOpen?: boolean
}
export interface Upload {
  headers: Record<string, string>
  parts: Map<number, StoredObject>
}
export interface Bucket {
  objects: Map<string, StoredObject>
  uploads: Map<string, Upload>
}

export function newObject(data: Buffer | string, headers: Record<string, string> = {}): StoredObject {
  const content = Buffer.from(data)
  const etag = `"${createHash('md5').update(content).digest('hex')}"`
  return { content, size: content.length, etag, modified: new Date(), headers }
}

const text = (words: string, headers = {}) => newObject(words, { 'content-type': 'text/plain', ...headers })
const marker = () => newObject('', { 'content-type': 'application/x-directory' })

const seeds: Record<string, (() => Record<string, StoredObject>) | undefined> = {
  documents: () => ({
    'readme.txt': text('Read me first.\n'),
    'empty.txt': text(''),
    'отчёт за год.pdf': newObject('%PDF-1.4\n', { 'content-type': 'application/pdf' }),
    'tagged.txt': text('With metadata.\n', { 'x-amz-meta-author': 'anna', 'content-language': 'en' }),
    'disk.img': { ...newObject(''), content: undefined, size: 3 * 1024 ** 3 },
    'contracts/': marker(),
    'contracts/draft.txt': text('A draft.\n'),
    'contracts/signed.txt': { ...text('Under legal hold.\n'), isLocked: true },
    'no-marker/one.txt': text('One.\n'),
    'no-marker/deep/two.txt': text('Two.\n'),
    '100%/c#d?e/odd name+.txt': text('Odd.\n'),
    'a//b': text('Below a folder without a name.\n'),
    'scans/': marker(),
    ...Object.fromEntries(
      Array.from({ length: 1030 }, (_, index) => [`scans/${1001 + index}.txt`, text(`${index}\n`)]),
    ),
  }),
  'shop-images': () => ({
    'robots.txt': { ...text('User-agent: *\n'), isOpen: true },
    'goods/price list.txt': text('Tea: 100\n'),
  }),
}

const buckets = worldState(() => new Map<string, Bucket>())

export function bucketOf(world: World, slug: string) {
  if (!buckets(world).has(slug))
    buckets(world).set(slug, { objects: new Map(Object.entries(seeds[slug]?.() ?? {})), uploads: new Map() })
  return buckets(world).get(slug)!
}

/** For a new bucket that bears a removed one's name. */
export const emptyBucket = (world: World, slug: string) => buckets(world).delete(slug)

/** The parts of unfinished uploads are billed too. */
export function usedSize(world: World, slug: string) {
  const { objects, uploads } = bucketOf(world, slug)
  const stored = [...objects.values(), ...[...uploads.values()].flatMap(({ parts }) => [...parts.values()])]
  return stored.reduce((sum, { size }) => sum + size, 0)
}

/** Whose account each access key opens: the object store knows no sessions. */
export const keyOwners = new Map<string, World>()

export function newKeys(world: World) {
  const access_key = randomBytes(10).toString('hex').toUpperCase()
  keyOwners.set(access_key, world)
  return { access_key, secret_key: randomBytes(30).toString('base64url') }
}

export const bucketPrefix = (world: World) => `u${world.id.toString(36)}`
