import { expect, test, vi } from 'vitest'
import { mergePagedSources } from './mergePagedSources'

const source = (key: string, values: number[], totalCount = values.length) => ({
  key,
  request: vi.fn(async ({ offset, limit }: { offset: number; limit: number }) => ({
    items: values.slice(offset, offset + limit).map((value) => ({ value, name: key + value })),
    totalCount,
  })),
})
const names = ({ items }: { items: { name: string }[] }) => items.map(({ name }) => name).join(' ')

test.each([
  [1, 'a9 b8 a5', 1],
  [2, 'b5 b4 a2', 2],
  [7, 'b1', 3],
])('page %i of two lists', async (page, expected, served) => {
  const sources = [source('b', [8, 5, 4, 1]), source('a', [9, 5, 2])]
  const result = await mergePagedSources({ sources, page, pageSize: 3, chunkSize: 2, sort: [{ prop: 'value' }] })
  expect(names(result)).toBe(expected)
  expect(result).toMatchObject({ page: served, pageCount: 3, totalCount: 7 })
})

test('a source that is empty, or shorter than it claims, is not asked again and again', async () => {
  const sources = [source('a', [1, 2, 3], 5), source('b', []), source('c', [4, 5, 6, 7])]
  const result = await mergePagedSources({ sources, sort: [{ prop: 'value', dir: 'asc' }] })
  expect(names(result)).toBe('a1 a2 a3 c4 c5 c6 c7')
  expect(sources.map(({ request }) => request.mock.calls.length)).toEqual([2, 1, 1])
})

test("with a comparator of one's own, the later source wins a tie", async () => {
  const sources = [source('a', [1]), source('b', [1])]
  expect(names(await mergePagedSources({ sources, sortComparator: () => 0 }))).toBe('b1 a1')
})
