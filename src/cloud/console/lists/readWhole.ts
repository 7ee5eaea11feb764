/** The most that the back ends give at once. */
const mostPerPage = 100

/**
 * All of a list that comes page by page, for what the first page alone would make wrong: a count, a sum, a limit, whether a
 * name is new.
 */
export async function readWhole<Item>(
  read: (page: { offset: number; limit: number }) => Promise<{ items: Item[]; totalCount: number }>,
  limit = mostPerPage,
) {
  const all: Item[] = []
  for (;;) {
    const { items, totalCount } = await read({ offset: all.length, limit })
    all.push(...items)
    if (items.length < limit || all.length >= totalCount) return all
  }
}
