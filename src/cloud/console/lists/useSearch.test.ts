import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { useSearch } from './useSearch'

test.each([
  { keepsOnFailure: true, left: 60, afterRetry: 90 },
  { keepsOnFailure: false, left: 0, afterRetry: 30 },
])('a further page that fails: $left entries stay, and a retry brings $afterRetry', async (options) => {
  const { keepsOnFailure, left, afterRetry } = options
  let fails = false
  const search = effectScope().run(() =>
    useSearch<number>(async ({ before, count, pageSize }) => {
      if (fails) throw new Error('offline')
      const items = Array.from({ length: keepsOnFailure ? count : before.length + pageSize }, (_, index) => index)
      return { items, hasMore: true }
    }, options),
  )!
  await search.retry() // joins the first load
  expect(await search.loadMore()).toBe(true)
  expect(search.items).toHaveLength(60)

  fails = true
  expect(await search.loadMore()).toBe(false)
  expect([search.items.length, search.hasMore, search.hasFailed]).toEqual([left, keepsOnFailure, true])

  fails = false
  expect(await search.retry()).toBe(true)
  expect([search.items.length, search.hasFailed]).toEqual([afterRetry, false])
})
