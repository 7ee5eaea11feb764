export interface PagedSource<Item> {
  /** Unique among the sources; it orders equal items. */
  key: string
  /** `totalCount` is the size of the whole source, whose items come sorted as the merged list is. */
  request(page: { offset: number; limit: number }): Promise<{ items: Item[]; totalCount: number }>
}

interface TaggedItem<Item> {
  /** The key of its source. */
  type: string
  raw: Item
}
type Direction = 'asc' | 'desc'
type Comparator<Item> = (a: TaggedItem<Item>, b: TaggedItem<Item>, prop: string | undefined, dir: Direction) => number

interface MergeOptions<Item> {
  sources: PagedSource<Item>[]
  page?: number
  pageSize?: number
  /** How many items a source is asked for at a time. */
  chunkSize?: number
  /** Only the first counts. */
  sort?: { prop: string; dir?: Direction }[]
  sortComparator?: Comparator<Item>
}

const byProperty: Comparator<unknown> = (a, b, prop = '', dir) => {
  const [one, other] = [a, b].map(({ raw }) => (raw as Record<string, string | number | undefined>)[prop] ?? '')
  if (one === other) return a.type.localeCompare(b.type)
  return one < other === (dir === 'asc') ? -1 : 1
}

function cursorOf<Item>({ key, request }: PagedSource<Item>, limit: number) {
  let offset = 0
  let hasMore = true
  const cursor = {
    buffer: [] as TaggedItem<Item>[],
    total: 0,
    async refill() {
      if (cursor.buffer.length || !hasMore) return
      const { items, totalCount } = await request({ offset, limit })
      if (!offset) cursor.total = totalCount
      cursor.buffer = items.map((raw) => ({ type: key, raw }))
      offset += items.length
      // An empty page ends a source, whatever total it has claimed.
      hasMore = items.length > 0 && offset < cursor.total
    },
  }
  return cursor
}

/** One sorted page out of several paged lists. A page past the end is served as the last one. */
export async function mergePagedSources<Item>(options: MergeOptions<Item>) {
  const { sources, sort, sortComparator = byProperty } = options
  const { prop, dir = 'desc' } = sort?.[0] ?? {}
  const pageSize = Math.max(1, options.pageSize ?? 10)
  const cursors = sources.map((source) => cursorOf(source, Math.max(1, options.chunkSize ?? pageSize)))
  const refill = () => Promise.all(cursors.map((cursor) => cursor.refill()))

  await refill()
  const totalCount = cursors.reduce((sum, { total }) => sum + total, 0)
  const pageCount = Math.max(1, Math.ceil(totalCount / pageSize))
  const asked = Math.max(1, options.page ?? 1)
  const page = totalCount ? Math.min(asked, pageCount) : asked

  const taken: Item[] = []
  while (totalCount && taken.length < page * pageSize) {
    await refill()
    const buffers = cursors.map(({ buffer }) => buffer).filter((buffer) => buffer.length)
    if (!buffers.length) break
    const first = buffers.reduce((pick, next) => (sortComparator(next[0], pick[0], prop, dir) <= 0 ? next : pick))
    taken.push(first.shift()!.raw)
  }
  return { items: taken.slice((page - 1) * pageSize), page, pageSize, totalCount, pageCount }
}
